#include "core/widgets/web_picture.h"

#include "core/http/outside_http_client.h"
#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/values/picture.h"

#include <QPainter>
#include <QPainterPath>
#include <QPixmapCache>
#include <QWidget>

namespace {

constexpr int largestSide = 512;           // as many pixels as any place for such a picture has
constexpr qint64 largestFile = 10'000'000; // bytes, also when it comes packed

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
        const QUrl url = QUrl::fromEncoded(address.toUtf8());
        if (!isWebPage(url)) co_return show({}); // it would read this machine's files
        const auto answer =
            co_await scope.read(outsideHttpClientProvider)->send({.url = url, .largestAnswer = largestFile});
        const QImage image = co_await drawPicture(answer.body, largestSide);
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
