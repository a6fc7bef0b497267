#include "features/shared/domain/delta_writer.h"

#include "features/shared/domain/css_values.h"

namespace {

QString styleAttribute(const QStringList &styles) {
    return styles.isEmpty() ? QString() : " style=\"" + styles.join("; ").toHtmlEscaped() + '"';
}

QStringList textStyles(const TextAttributes &attributes) {
    QStringList styles;
    if (!attributes.color.isEmpty()) styles += "color: " + colorToCss(attributes.color);
    if (!attributes.background.isEmpty()) styles += "background-color: " + colorToCss(attributes.background);
    switch (attributes.size) {
    case TextSize::Normal:
        break;
    case TextSize::Small:
        styles += "font-size: 0.75em";
        break;
    case TextSize::Large:
        styles += "font-size: 1.5em";
        break;
    case TextSize::Huge:
        styles += "font-size: 2.5em";
        break;
    }
    return styles;
}

QStringList lineStyles(const LineAttributes &attributes) {
    QStringList styles;
    if (attributes.kind == LineKind::Quote) styles << "border-left: 4px solid #ccc" << "padding-left: 16px";
    if (attributes.indent > 0 && !attributes.isItem())
        styles += QStringLiteral("margin-left: %1em").arg(attributes.indent * 3);
    switch (attributes.align) {
    case LineAlign::Left:
        break;
    case LineAlign::Center:
        styles += "text-align: center";
        break;
    case LineAlign::Right:
        styles += "text-align: right";
        break;
    case LineAlign::Justify:
        styles += "text-align: justify";
        break;
    }
    return styles;
}

QString pictureElement(const Picture &picture) {
    QString element = "<img src=\"" + picture.source.toHtmlEscaped() + '"';
    if (!picture.description.isEmpty()) element += " alt=\"" + picture.description.toHtmlEscaped() + '"';
    if (picture.width > 0) element += QStringLiteral(" width=\"%1\"").arg(picture.width);
    if (picture.height > 0) element += QStringLiteral(" height=\"%1\"").arg(picture.height);
    return element + " style=\"max-width: 100%; object-fit: contain\"/>";
}

class Writer {
public:
    explicit Writer(const Delta &delta) : lines(delta) {}

    QString write() {
        while (next < lines.size())
            if (lines[next].attributes.isItem())
                writeList(0);
            else
                writeBlock();
        return html;
    }

private:
    const Delta &lines;
    qsizetype next = 0;
    QString html;

    static QString elementOf(const LineAttributes &attributes) {
        switch (attributes.kind) {
        case LineKind::Heading:
            return QStringLiteral("h%1").arg(attributes.level);
        case LineKind::Quote:
            return "blockquote";
        case LineKind::NumberedItem:
            return "ol";
        case LineKind::BulletItem:
            return "ul";
        case LineKind::Paragraph:
            break;
        }
        return "p";
    }

    // Lines of one kind share an element, so that no mail program puts its own gaps between them.
    void writeBlock() {
        const LineAttributes attributes = lines[next].attributes;
        const QString element = elementOf(attributes);
        html += '<' + element + styleAttribute(lineStyles(attributes)) + '>';
        bool first = true;
        for (; next < lines.size() && lines[next].attributes == attributes; ++next) {
            if (!first) html += "<br/>";
            first = false;
            writeLine(lines[next]);
        }
        if (lines[next - 1].inserts.isEmpty()) html += "<br/>"; // a last break alone shows no line
        html += "</" + element + '>';
    }

    bool itemFromDepth(int depth) const {
        return next < lines.size() && lines[next].attributes.isItem() && lines[next].attributes.indent >= depth;
    }

    void writeList(int depth) {
        const LineKind kind = lines[next].attributes.kind;
        const QString element = elementOf(lines[next].attributes);
        html += '<' + element + '>';
        while (itemFromDepth(depth)) {
            const LineAttributes attributes = lines[next].attributes;
            if (attributes.indent > depth) {
                writeList(depth + 1);
                continue;
            }
            if (attributes.kind != kind) break;
            html += "<li" + styleAttribute(lineStyles(attributes)) + '>';
            writeLine(lines[next++]);
            while (itemFromDepth(depth + 1)) writeList(depth + 1);
            html += "</li>";
        }
        html += "</" + element + '>';
    }

    void writeLine(const DeltaLine &line) {
        QChar before = ' ';
        for (const DeltaInsert &insert : line.inserts) {
            writeInsert(insert, before == ' ' || before == QChar::LineSeparator, &insert == &line.inserts.last());
            before = insert.text.back();
        }
        if (before == QChar::LineSeparator) html += "<br/>"; // a last break alone shows no line
    }

    void writeInsert(const DeltaInsert &insert, bool startsLine, bool endsLine) {
        const TextAttributes &attributes = insert.attributes;
        QStringList elements;
        if (attributes.bold) elements += "strong";
        if (attributes.italic) elements += "em";
        if (attributes.underline) elements += "u";
        if (attributes.strike) elements += "s";
        QString styles = styleAttribute(textStyles(attributes));
        if (elements.isEmpty() && !styles.isEmpty()) elements += "span";

        if (!attributes.link.isEmpty())
            html += "<a href=\"" + attributes.link.toHtmlEscaped() + "\" target=\"_blank\">";
        for (const QString &element : elements) html += '<' + element + std::exchange(styles, {}) + '>';
        if (attributes.picture.source.isEmpty())
            html += escapedText(insert.text, startsLine, endsLine);
        else
            for (qsizetype i = 0; i < insert.text.size(); ++i) html += pictureElement(attributes.picture);
        for (auto element = elements.crbegin(); element != elements.crend(); ++element) html += "</" + *element + '>';
        if (!attributes.link.isEmpty()) html += "</a>";
    }
};

} // namespace

QString escapedText(QStringView text, bool startsLine, bool endsLine) {
    QString html;
    html.reserve(text.size() + text.size() / 8);
    bool afterBlank = startsLine;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        const bool dropped = c == ' ' && (afterBlank || (endsLine && i == text.size() - 1));
        afterBlank = c == ' ' || c == QChar::LineSeparator;
        switch (c.unicode()) {
        case '&':
            html += "&amp;";
            break;
        case '<':
            html += "&lt;";
            break;
        case '>':
            html += "&gt;";
            break;
        case '"':
            html += "&quot;";
            break;
        case '\t':
            html += "&nbsp;&nbsp;&nbsp; ";
            break;
        case QChar::Nbsp:
            html += "&nbsp;";
            break;
        case QChar::LineSeparator:
            html += "<br/>";
            break;
        default:
            if (c < ' ') break; // no page may have control characters
            if (dropped)
                html += "&nbsp;";
            else
                html += c;
        }
    }
    return html;
}

QString htmlOf(const Delta &delta) { return isEmpty(delta) ? QString() : Writer(delta).write(); }
