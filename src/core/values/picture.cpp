#include "core/values/picture.h"

#include "core/async/on_worker.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QRegularExpression>
#include <QSvgRenderer>
#include <QThreadPool>
#include <QXmlStreamReader>

namespace {

constexpr qint64 mostPixels = 50'000'000;
constexpr int deepestDrawing = 100;

// Strokes of dots are many, too. Escapes would hide their name.
bool hasDashes(const QString &style) {
    static const QRegularExpression dashes("dasharray\\s*:\\s*+(?!none|inherit|0\\s*(;|$))|\\\\",
                                           QRegularExpression::CaseInsensitiveOption);
    return style.contains(dashes);
}

// A few lines that refer to each other draw a billion shapes, and a style sheet beside the file may be one without end.
bool isHarmlessDrawing(const QByteArray &file) {
    static const QStringList repeating{"use", "image", "pattern"};
    if (file.size() > largestDrawing) return false;
    QXmlStreamReader reader(file);
    int depth = 0;
    while (!reader.atEnd()) {
        reader.readNext();
        if (!reader.entityDeclarations().isEmpty()) return false;
        if (reader.processingInstructionTarget() == u"xml-stylesheet") return false;
        if (reader.isEndElement()) --depth;
        if (reader.isCharacters() && hasDashes(reader.text().toString())) return false;
        if (!reader.isStartElement()) continue;
        if (++depth > deepestDrawing || repeating.contains(reader.name())) return false;
        for (const QXmlStreamAttribute &attribute : reader.attributes())
            if (hasDashes(attribute.name().toString() + ':' + attribute.value().toString())) return false;
    }
    return !reader.hasError();
}

QImage drawn(const QByteArray &file, int largestSide) {
    if (!isHarmlessDrawing(file)) return {};
    QSvgRenderer drawing;
#if QT_VERSION >= QT_VERSION_CHECK(6, 7, 0)
    drawing.setOptions(QtSvg::Tiny12FeaturesOnly); // its markers repeat each other, too
#endif
    if (!drawing.load(file)) return {};
    const QSize size = drawing.defaultSize().scaled(largestSide, largestSide, Qt::KeepAspectRatio);
    if (size.isEmpty()) return {};
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    drawing.render(&painter);
    return image;
}

enum class Form { None, Pixels, Drawing };

Form formOf(QImageReader &reader) {
    static const QList<QByteArray> pixels{"png", "jpeg", "gif", "webp", "bmp", "ico"};
    const QByteArray format = reader.format();
    if (format == "svg") return Form::Drawing;
    if (!pixels.contains(format)) return Form::None; // asked for its size, a PDF would be opened, unsealed
    const QSize size = reader.size();
    const bool isSmall = !size.isEmpty() && qint64(size.width()) * size.height() <= mostPixels;
    return isSmall ? Form::Pixels : Form::None;
}

} // namespace

QImage readPicture(const QByteArray &file, int largestSide) {
    QBuffer buffer;
    buffer.setData(file);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    const Form form = formOf(reader);
    if (form == Form::Drawing) return drawn(file, largestSide);
    if (form == Form::None) return {};
    const QSize size = reader.size();
    if (std::max(size.width(), size.height()) > largestSide)
        reader.setScaledSize(size.scaled(largestSide, largestSide, Qt::KeepAspectRatio).expandedTo({1, 1}));
    return reader.read();
}

QByteArray pictureInAddress(const QString &address) {
    const qsizetype content = address.indexOf(',') + 1;
    if (!address.startsWith("data:image/", Qt::CaseInsensitive) || content == 0) return {};
    const QByteArray text = QByteArray::fromPercentEncoding(address.mid(content).toLatin1());
    return address.left(content).contains(";base64", Qt::CaseInsensitive) ? QByteArray::fromBase64(text) : text;
}

bool isPicture(const QByteArray &file) { return !readPicture(file, 64).isNull(); }

QThreadPool *painters() {
    static QThreadPool painters;
    painters.setMaxThreadCount(2);
    return &painters;
}

Task<QImage> drawPicture(QByteArray file, int largestSide) {
    return onWorker([file = std::move(file), largestSide] { return readPicture(file, largestSide); }, painters());
}
