#pragma once
// What documents are made of. A block is set for a certain width and knows its height; a page may end between its
// strips. All measures are points.
//
//     const Block heading = withNext(setText({{"Items", {.size = 16, .isBold = true}}}, width));
//     const Block parties = beside({{0, from}, {200, to}});
#include <QColor>
#include <QImage>
#include <QList>
#include <QPointF>

#include <functional>
#include <memory>

class QPainter;

struct Drawing {
    QPointF place;
    std::function<void(QPainter &painter)> paint; // with its place as the origin; any thread may call it
    QString text = {};                            // that it shows
};

struct Strip;
using Block = QList<Strip>;

struct Strip {
    double height = 0;
    QList<Drawing> drawings = {};
    bool staysWithNext = false;
    bool isSpace = false;                   // none is needed where a page begins
    bool isSpring = false;                  // takes all the room that the page has left
    std::shared_ptr<const Block> head = {}; // of a table, which is repeated when a page begins with this strip
};

double heightOf(const Block &block);

Block space(double height);
Block spring();
Block rule(double width, double height, double thickness,
           const QColor &color = Qt::black); // in the middle of its height
Block picture(const QImage &image, QSizeF box, Qt::Alignment alignment = Qt::AlignCenter); // fitted into the box
Block filled(QSizeF box, double radius, const QColor &color, const Block &content);        // in its middle

struct Column {
    double left;
    Block block;
};
Block beside(const QList<Column> &columns);
Block atBottom(double height, Block block); // of that height, with the room above

Block withNext(Block block);  // no page ends below it, nor in it
Block undivided(Block block); // unless it is higher than a page
