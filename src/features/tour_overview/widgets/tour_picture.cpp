#include "features/tour_overview/widgets/tour_picture.h"

#include "core/async/on_worker.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/text_width.h"
#include "features/settings/providers/fuel_settings_notifier.h"
#include "features/tour_overview/domain/route_pins.h"
#include "features/tour_overview/domain/route_summary.h"
#include "features/tour_overview/providers/tour_route_notifier.h"
#include "features/tours/providers/tour_notifier.h"

#include <QBuffer>

using namespace std::chrono_literals;

namespace {

constexpr QSize size(1155, 450); // as wide as a page in the plan, and as high as it may be there
constexpr std::chrono::milliseconds patience = 6s, step = 200ms;
constexpr int line = 24, labelsAbove = 24;
constexpr double labelWidth = 70;
const TextStyle valueStyle{.size = 13, .weight = 600, .color = QColor(0x11, 0x18, 0x27)};

double legendWidth(const RouteSummary &summary) { // as wide as the places' names, but most of the map stays free
    double widest = 0;
    for (const QString &text : {summary.length, summary.fuel, summary.stops, summary.start, summary.end})
        widest = std::max(widest, textWidth(text, valueStyle));
    return std::clamp(std::ceil(widest) + labelWidth + 2 * Space::l, 250.0, 0.4 * size.width());
}

void paintLegend(QPainter &painter, const RouteSummary &summary) {
    const std::pair<const char *, QString> lines[] = {{"Length", summary.length},
                                                      {"Fuel Est", summary.fuel},
                                                      {"Stops", summary.stops},
                                                      {"Start", summary.start},
                                                      {"End", summary.end}};
    const QRectF box(Space::l, Space::l, legendWidth(summary), line * double(std::size(lines)) + 2 * Space::m);
    paintBox(painter, box,
             {.fill = QColor(255, 255, 255, 240), .border = QColor(0, 0, 0, 50), .radius = Radius::large});
    QRectF row(box.left() + Space::l, box.top() + Space::m, box.width() - 2 * Space::l, line);
    for (const auto &[label, text] : lines) {
        constexpr auto left = Qt::AlignLeft | Qt::AlignVCenter;
        paintText(painter, row, label, {.size = 13, .color = QColor(0x52, 0x5E, 0x70)}, left);
        paintText(painter, row.adjusted(labelWidth, 0, 0, 0), text, valueStyle, left);
        row.translate(0, line);
    }
}

QByteArray asPng(const QImage &image) {
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return buffer.data();
}

} // namespace

Task<QByteArray> TourPicture::take(QString tourId) {
    const auto clock = scope.read(clockProvider);
    for (auto waited = 0ms; waited < patience && scope.read(tourRouteProvider(tourId)).isLoading; waited += step)
        co_await clock->delay(step);

    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    const TourRoute route = scope.read(tourRouteProvider(tourId));
    const auto places = waypointsOf(route.places);
    if (!tour || places.isEmpty()) co_return {};
    const ItineraryDays days = itineraryOf(*tour);
    const RouteSummary summary = summaryOf(days, route.distance, scope.read(fuelSettingsProvider));
    QImage image = co_await painter.paint({.pins = routePins(days, route.places).pins,
                                           .lines = {routeLine(route.road, route.places)},
                                           .places = places,
                                           .edges = {int(legendWidth(summary)), labelsAbove, 0, 0},
                                           .size = size,
                                           .mostZoom = 11});
    if (image.isNull()) co_return {};
    QPainter above(&image);
    above.scale(double(image.width()) / size.width(), double(image.width()) / size.width());
    paintLegend(above, summary);
    above.end();
    co_return co_await onWorker([image] { return asPng(image); });
}
