// The map with 20,000 venues, on a usual screen and on a high-density one: a step of a drag and of a zoom, with all that
// it takes until the window is painted.
#include "core/theme/apply_theme.h"
#include "core/widgets/map_view.h"
#include "local_service/local_service.h"
#include "local_service/places.h"
#include "measure.h"
#include "support/fake_platform.h"
#include "support/local_installation.h"

#include <QtWidgets>

namespace {

constexpr int venues = 20'000, goal = 16;

// In and around the towns, a tenth of them anywhere.
QList<MapPin> scatteredPins() {
    QRandomGenerator random(1);
    const auto &towns = local_service::places();
    QList<MapPin> pins;
    for (int i = 0; i < venues; ++i) {
        const auto &centre = towns[random.bounded(int(towns.size()))].centre;
        const auto away = [&random](double most) { return (random.generateDouble() - random.generateDouble()) * most; };
        const double distance = i % 10 == 0 ? 10 : 0.1;
        pins << MapPin{.at = GeoPoint{centre.latitude + away(distance), centre.longitude + away(2 * distance)},
                       .color = QColor::fromHsl(0, 200, 120 + i % 100)};
    }
    return pins;
}

void send(QWidget &map, QEvent::Type type, QPointF pointer) {
    QMouseEvent event(type, pointer, map.mapToGlobal(pointer), Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(&map, &event);
}

template<class Work> void measure(const char *name, int times, QWidget &window, Work work) {
    measureSteps(name, times, goal, [&](int i) {
        work(i);
        window.repaint();
    });
}

void waitForTiles() {
    QElapsedTimer time;
    for (time.start(); time.elapsed() < 300;) QCoreApplication::processEvents(QEventLoop::AllEvents, 50);
}

void dragAndZoom(MapView &map) {
    const auto drag = [&map](int i) { send(map, QEvent::MouseMove, QPointF(700 + 6 * (i % 60), 450 + 3 * (i % 60))); };
    send(map, QEvent::MouseButtonPress, {700, 450});
    for (int i : {0, 30, 59}) {
        drag(i);
        waitForTiles();
    }
    measure("a step of a drag", 120, map, drag);
    drag(0);
    send(map, QEvent::MouseButtonRelease, {700, 450});

    measure("a step of a zoom", 60, map, [&map](int i) {
        QNativeGestureEvent event(Qt::ZoomNativeGesture, QPointingDevice::primaryPointingDevice(), 2, {700, 450},
                                  {700, 450}, map.mapToGlobal(QPointF(700, 450)), i < 30 ? 0.02 : -0.0196, {});
        QCoreApplication::sendEvent(&map, &event);
    });
}

int run(int &argc, char **argv) {
    QApplication application(argc, argv);
    QApplication::setEffectEnabled(Qt::UI_General, false);
    applyTheme(AppTheme::dark());
    local_service::LocalService service;
    service.start();
    Scope scope;
    const FakePlatform machine(scope);
    scope.provide(installationProvider, localInstallation(service.address()));

    MapView map(scope);
    map.resize(1400, 900);
    map.show();
    map.setPins(scatteredPins());
    map.showAll({{35, -10}, {60, 30}});
    for (int i = 0; i < 3; ++i) {
        waitForTiles();
        qInfo("zoom %.0f at %.0f pixels for one", map.camera().zoom, map.devicePixelRatioF());
        dragAndZoom(map);
        QWheelEvent event({700, 450}, map.mapToGlobal(QPointF(700, 450)), {}, {0, 240}, {}, {}, {}, false);
        QCoreApplication::sendEvent(&map, &event);
    }
    return 0;
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    if (qEnvironmentVariableIsSet("QT_SCALE_FACTOR")) return run(argc, argv);
    for (const char *pixelRatio : {"1", "2"}) {
        qputenv("QT_SCALE_FACTOR", pixelRatio);
        if (QProcess::execute(QString::fromLocal8Bit(argv[0]), {}) != 0) return 1;
    }
}
