#pragma once
// The document that the template editor works on: lines of formatted text, whatever form it is stored in.
#include <QList>
#include <QString>

struct Picture {
    QString source, description;
    int width = 0, height = 0; // 0: the picture's own
    bool operator==(const Picture &) const = default;
};

enum class TextSize { Normal, Small, Large, Huge };

struct TextAttributes {
    bool bold = false, italic = false, underline = false, strike = false;
    TextSize size = TextSize::Normal;
    QString color, background; // "#RRGGBB" or "#AARRGGBB", empty when none
    QString link;
    Picture picture; // has a source where the text is one object character
    bool operator==(const TextAttributes &) const = default;
};

enum class LineKind { Paragraph, Heading, Quote, NumberedItem, BulletItem };
enum class LineAlign { Left, Center, Right, Justify };

struct LineAttributes {
    LineKind kind = LineKind::Paragraph;
    int level = 0; // of a heading: 1 to 6
    int indent = 0;
    LineAlign align = LineAlign::Left;
    bool isItem() const { return kind == LineKind::NumberedItem || kind == LineKind::BulletItem; }
    bool operator==(const LineAttributes &) const = default;
};

struct DeltaInsert {
    QString text;
    TextAttributes attributes;
    bool operator==(const DeltaInsert &) const = default;
};

struct DeltaLine {
    QList<DeltaInsert> inserts; // never empty ones, neighbours differ in their attributes
    LineAttributes attributes;
    void append(const QString &text, const TextAttributes &attributes);
    QString text() const;
    bool operator==(const DeltaLine &) const = default;
};

using Delta = QList<DeltaLine>;

bool isEmpty(const Delta &delta); // nothing to read, not even an empty heading or item
