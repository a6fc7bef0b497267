#include "local_service/handlers.h"
#include "local_service/installation_settings.h"
#include "local_service/sample_tours.h"
#include "local_service/variety.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>

namespace local_service {

namespace {

bool mayStore(const Call &call) { return call.request.header("AccessKey") == imageAccessKey; }
Reply keyMissing() { return {JsonObject{{"HttpCode", 401}, {"Message", "Unauthorized"}}, 401}; }

// A record cover: hills or waves before a large sun, in the act's colour.
QByteArray coverOf(const Act &act) {
    const Variety vary(quint32(qHash(act.name, 0)));
    const int hue = act.colour == "blue" ? 208 : act.colour == "purple" ? 282 : act.colour == "green" ? 140 : 24;
    constexpr int side = 640;
    QImage image(side, side, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    QLinearGradient sky(0, 0, 0, side);
    sky.setColorAt(0, QColor::fromHsv(hue, 170, 70));
    sky.setColorAt(1, QColor::fromHsv((hue + 330) % 360, 110, 235));
    painter.fillRect(image.rect(), sky);
    painter.setBrush(QColor::fromHsv((hue + 40) % 360, 60, 255, 230));
    painter.drawEllipse(QPointF(vary.between(200, 440, 1), vary.between(220, 300, 2)), 110, 110);
    for (int layer = 0; layer < 5; ++layer) {
        QPainterPath ridge(QPointF(0, side));
        for (int x = 0; x <= side; x += 8)
            ridge.lineTo(x, 330 + layer * 62 +
                                34 * std::sin(x / (60.0 + layer * 17) + vary.between(0, 6, quint32(10 + layer))) +
                                9 * std::sin(x / 19.0 + layer));
        ridge.lineTo(side, side);
        painter.setBrush(QColor::fromHsv(hue, 120 + layer * 22, 190 - layer * 34));
        painter.drawPath(ridge);
    }
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    image.save(&buffer, "PNG");
    return png;
}

} // namespace

Reply storeImage(Call &call) {
    if (!mayStore(call)) return keyMissing();
    call.state.images.insert(call.part(0), call.request.body);
    return {JsonObject{{"HttpCode", 201}, {"Message", "File uploaded."}}, 201};
}

Reply deleteImage(Call &call) {
    if (!mayStore(call)) return keyMissing();
    if (call.state.images.remove(call.part(0)) == 0)
        return {JsonObject{{"HttpCode", 404}, {"Message", "Object Not Found"}}, 404};
    return JsonObject{{"HttpCode", 200}, {"Message", "File deleted successfully."}};
}

Reply showImage(Call &call) {
    const QString name = call.part(0);
    for (const auto &act : sampleActs())
        if (act.image == name && !call.state.images.contains(name)) call.state.images.insert(name, coverOf(act));
    if (!call.state.images.contains(name)) return {"Not found", "text/plain", 404};
    return {call.state.images[name], name.endsWith(".png", Qt::CaseInsensitive) ? "image/png" : "image/jpeg"};
}

} // namespace local_service
