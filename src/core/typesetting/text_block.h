#pragma once
// Sets text in the application's document type: Helvetica's widths, and letters of every script.
#include "core/typesetting/block.h"
#include "features/shared/domain/delta.h"

struct TypeStyle {
    double size = 12;
    bool isBold = false, isItalic = false, isUnderlined = false, isStruck = false;
    QColor color = Qt::black;
    QColor background = {};
    QString link = {}; // an address that a click on the text opens
};

struct StyledText {
    QString text;
    TypeStyle style;
};

struct TextSetting {
    LineAlign align = LineAlign::Left;
    double leading = 0; // between the lines, beside their own height
};

// Words run on to the next line, and so does what follows a line feed.
Block setText(const QList<StyledText> &texts, double width, const TextSetting &setting = {});

double widthOf(const StyledText &text); // on one line
