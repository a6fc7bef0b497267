#pragma once
#include "core/widgets/dragged_text.h"

#include <QTextEdit>

// Several lines to type in. A third click selects a line without its break: what is typed over it joins no other line.
class TextArea : public DraggedText<QTextEdit> {
public:
    using DraggedText::DraggedText;

    void showCursorOnPage(); // that scrolls around a text which grows

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    bool canInsertFromMimeData(const QMimeData *source) const override; // no files

private:
    bool selectsLines = false; // as Qt does from the third click on, also while the pointer is drawn further
};
