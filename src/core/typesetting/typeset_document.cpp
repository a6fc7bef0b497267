#include "core/typesetting/typeset_document.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

namespace {

constexpr double nothing = 0.001; // sums of heights differ by less

class Pages {
public:
    explicit Pages(const PageFormat &format) : format(format) {}

    void place(const Block &content) {
        for (qsizetype next = 0; next < content.size();) {
            qsizetype end = next + 1;
            while (end < content.size() && content[end - 1].staysWithNext) ++end;
            const Block group = content.mid(next, end - next);
            if (!fits(needed(group))) turn();
            for (const Strip &strip : group) {
                if (!fits(needed({strip}))) turn(); // the group is higher than a page
                placeStrip(strip);
            }
            next = end;
        }
        stretch();
    }

    QList<QList<Drawing>> pages{{}};

private:
    const PageFormat format;
    double y = 0;
    qsizetype belowSpring = -1; // the first drawing below it

    bool fits(double height) const { return y == 0 || y + height < format.height() + nothing; }

    static double needed(const Block &group) { // room at the end may be cut off
        double height = heightOf(group);
        for (auto strip = group.crbegin(); strip != group.crend() && strip->isSpace; ++strip) height -= strip->height;
        return height;
    }

    void turn() {
        stretch();
        pages.emplaceBack();
        y = 0;
    }

    void placeStrip(const Strip &strip) {
        if (strip.isSpring) belowSpring = pages.last().size();
        if (strip.head && y == 0)
            for (const Strip &above : *strip.head) draw(above);
        if (!strip.isSpace)
            draw(strip);
        else if (y > 0)
            y = std::min(y + strip.height, format.height());
    }

    void draw(const Strip &strip) {
        for (Drawing drawing : strip.drawings) {
            drawing.place += QPointF(format.margin, format.margin + y);
            pages.last().append(std::move(drawing));
        }
        y += strip.height;
    }

    void stretch() {
        if (belowSpring < 0) return;
        for (qsizetype i = belowSpring; i < pages.last().size(); ++i) pages.last()[i].place.ry() += format.height() - y;
        belowSpring = -1;
    }
};

} // namespace

void TypesetDocument::paint(QPainter &painter, qsizetype page) const {
    for (const Drawing &drawing : pages[page]) {
        painter.save();
        painter.translate(drawing.place);
        drawing.paint(painter);
        painter.restore();
    }
}

QString TypesetDocument::text() const {
    QStringList lines;
    for (const auto &page : pages)
        for (const Drawing &drawing : page)
            if (!drawing.text.isEmpty()) lines << drawing.text;
    return lines.join('\n');
}

TypesetDocument setOnPages(const QString &title, const PageFormat &format, const Block &content) {
    Pages pages(format);
    pages.place(content);
    return {title, format.size, pages.pages};
}

QByteArray pdfOf(const TypesetDocument &document) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    {
        QPdfWriter writer(&file);
        writer.setTitle(document.title);
        writer.setCreator("Velquarin");
        writer.setResolution(72);
        const bool isWide = document.pageSize.width() > document.pageSize.height();
        const QSizeF upright = isWide ? document.pageSize.transposed() : document.pageSize;
        writer.setPageLayout(
            {QPageSize(upright, QPageSize::Point), isWide ? QPageLayout::Landscape : QPageLayout::Portrait, {}});
        QPainter painter(&writer);
        painter.setRenderHint(QPainter::LosslessImageRendering);
        for (qsizetype page = 0; page < document.pages.size(); ++page) {
            if (page > 0) writer.newPage();
            document.paint(painter, page);
        }
    }
    return file.data();
}
