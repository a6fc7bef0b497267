#pragma once
// A map of the world with pins and lines on it. It is dragged and thrown, and zoomed with the wheel, a double click, the
// buttons or the keyboard; a button leads back to all pins. It says whose data it shows.
//     map->setPins({{.at = GeoPoint{53.8, -1.55}, .color = Qt::red}});
//     connect(map, &MapView::pinClicked, this, [this](int pin, QPointF point) { open(venues[pin], point); });
#include "core/state/scope.h"
#include "core/widgets/map_layers.h"

#include <QVariantAnimation>
#include <QWidget>

class QGridLayout;

class MapView : public QWidget {
    Q_OBJECT
public:
    explicit MapView(Scope &scope, QWidget *parent = nullptr);
    ~MapView() override;

    void setPins(const QList<MapPin> &pins); // the view stays where it is
    void setLines(const QList<MapLine> &lines);
    // Shows all places, also when the map gets another size, until the user moves it.
    void showAll(const QList<GeoPoint> &places, double mostZoom = MapCamera::mostZoom);
    void setCovered(const QMargins &edges); // by controls: showAll() leaves them free
    void reveal(const QRect &part);         // moves as little as it must to have it in sight
    void addControl(QWidget *control, Qt::Alignment corner);

    const MapCamera &camera() const { return seen; }
    bool wasMoved() const { return isMoved; } // by the user
    QPoint pixelOf(QPointF point) const;      // of the map

Q_SIGNALS:
    void pinClicked(int pin, QPointF point); // where it lies on the map
    void groundClicked();
    void moved();

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    struct Step { // of a drag
        QPointF pointer;
        quint64 time;
    };

    QWidget *makeZoomButtons();
    MapFrame frame() const { return {seen, size(), devicePixelRatioF()}; }
    const MapCamera &goal() const { return isGliding() ? end : seen; }
    bool isGliding() const { return glide.state() == QAbstractAnimation::Running; }
    bool isMoving() const { return isGliding() || isDragging || seen.zoom != std::round(seen.zoom); }
    QPointF fromMiddle(QPointF pixel) const { return pixel - QPointF(width(), height()) / 2; }
    QPoint onScreen(QPointF pixel) const { return (pixel * devicePixelRatioF()).toPoint(); }

    void look(const MapCamera &camera);
    void glideTo(const MapCamera &camera, int milliseconds);
    void steer(const MapCamera &camera, int milliseconds); // as the user wants it
    void zoomBy(double levels, QPointF fixed = {});
    void showPins();
    void throwBy(QPointF pixelsPerSecond);
    void click(const std::optional<MapPins::Found> &pin);

    const std::shared_ptr<TileSource> tiles;
    MapLines lines;
    MapPins pins;
    QList<GeoPoint> pinned; // places
    QGridLayout *const controls;

    MapCamera seen, start, end;
    QVariantAnimation glide; // from one to the other
    QList<GeoPoint> places;  // that are kept in sight
    double mostZoom = MapCamera::mostZoom;
    QMargins covered;
    bool isMoved = false;

    QList<Step> drag; // the latest steps
    QPointF pressedAt;
    bool isPressed = false, isDragging = false;
    int wheel = 0; // what is left of its turns
};
