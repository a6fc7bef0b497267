#pragma once
// Venues row by row. A click saves one for the tour or takes it out again, looks up what is missing, opens its details,
// or sorts by a column; so do the arrow keys with Enter.
#include "core/state/scope.h"
#include "features/venues/domain/venue_list.h"

#include <QPersistentModelIndex>
#include <QTableView>

class VenueTableHeader;
class VenueTableModel;
struct VenueCell;

class VenueTable : public QTableView {
public:
    using OpenVenue = std::function<void(const Shared<Venue> &)>;
    VenueTable(Scope &scope, QString tourId, OpenVenue openVenue, QWidget *parent = nullptr);

    void showVenues(const QList<Shared<Venue>> &venues); // from the first one on: the user has asked for others
    QList<Shared<Venue>> inSight() const;
    void hold(const HeldVenues &venues); // those that are in sight don't move

protected:
    bool viewportEvent(QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override { mousePressEvent(event); }
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;

private:
    class Delegate;
    struct Place {
        QPersistentModelIndex cell;
        bool isControl = false; // a tick or a button, not the row around it
        bool operator==(const Place &) const = default;
    };

    void followTour();
    void fit();
    void showColumn(VenueColumn column);
    Place placeAt(const QPoint &position) const;
    void hover(Place place);
    QString toolTipAt(const QModelIndex &index) const;
    void act(const QModelIndex &index, bool isControl);
    void paintCell(QPainter &painter, const QRect &box, const QModelIndex &index) const;

    Scope &scope;
    const QString tourId;
    const OpenVenue openVenue;
    VenueTableModel *const venues;
    VenueTableHeader *const header;
    Shared<Tour> tour;
    Place hovered, pressed;
    bool isReadOnly = false, byKeyboard = false;
};
