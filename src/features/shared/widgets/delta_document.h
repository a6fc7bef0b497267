#pragma once
// Shows a delta as a QTextDocument. Each piece of the document carries its attributes of the delta; how it looks
// follows from them, so that the delta read back is the one that was shown.
#include "features/shared/domain/delta.h"

#include <QTextCursor>
#include <QTextDocument>

#include <functional>

QTextCharFormat formatOf(const TextAttributes &attributes);
QTextBlockFormat formatOf(const LineAttributes &attributes);
TextAttributes attributesOf(const QTextCharFormat &format);
LineAttributes attributesOf(const QTextBlock &line);

Delta deltaOf(const QTextDocument &document);
Delta deltaOf(const QTextCursor &selection);
void insertDelta(QTextCursor cursor, const Delta &delta); // its first line goes on where the cursor stands

// Both change what is selected in one step that can be undone.
void changeText(QTextCursor selection, const std::function<void(TextAttributes &)> &change);
void changeLines(QTextCursor selection, const std::function<void(LineAttributes &)> &change);
