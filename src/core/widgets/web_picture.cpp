#include "core/widgets/web_picture.h"

#include "core/async/on_worker.h"
#include "core/http/http_client.h"
#include "core/log/debug_print.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QPainterPath>
#include <QPixmapCache>
#include <QWidget>

namespace {

constexpr int largestSide = 512; // as many pixels as any place for such a picture has

QImage decoded(QByteArray file) {
    QBuffer buffer(&file);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    if (std::max(size.width(), size.height()) > largestSide)
        reader.setScaledSize(size.scaled(largestSide, largestSide, Qt::KeepAspectRatio));
    return reader.read();
}

} // namespace

WebPicture::WebPicture(Scope &scope, QWidget *shownIn) : QObject(shownIn), scope(scope), shownIn(shownIn) {}

void WebPicture::setAddress(const QString &address) {
    if (address == wanted) return;
    wanted = address;
    QPixmap known;
    if (!address.isEmpty() && !QPixmapCache::find(address, &known)) {
        (void)load(address); // until then the last one stays
        return;
    }
    show(known);
}

void WebPicture::show(const QPixmap &now) {
    picture = now;
    shownIn->update();
}

Task<> WebPicture::load(QString address) {
    try {
        const auto answer = co_await scope.read(httpClientProvider)->send({.url = QUrl::fromEncoded(address.toUtf8())});
        const QImage image = co_await onWorker([file = answer.body] { return decoded(file); });
        const QPixmap loaded = QPixmap::fromImage(image);
        if (image.isNull())
            debugPrint("There is no picture at " + address);
        else
            QPixmapCache::insert(address, loaded);
        if (address == wanted) show(loaded);
    } catch (const HttpFailure &failure) {
        debugPrint("The picture at " + address + " can't be loaded: " + failure.message());
        if (address == wanted) show({});
    }
}

void WebPicture::paint(QPainter &painter, const QRectF &box, double radius) const {
    const QSizeF shown = box.size().scaled(picture.size(), Qt::KeepAspectRatio); // of the picture
    QRectF part(QPointF(), shown);
    part.moveCenter(QRectF(picture.rect()).center());
    QPainterPath outline;
    outline.addRoundedRect(box, radius, radius);
    painter.save();
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setClipPath(outline, Qt::IntersectClip);
    painter.drawPixmap(box, picture, part);
    painter.restore();
}
