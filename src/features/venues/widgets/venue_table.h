#pragma once
// Venues row by row. A click saves one for the tour or takes it out again, looks up what is missing, opens its details,
// or sorts by a column; so do the arrow keys with Enter.
#include "core/state/scope.h"
#include "core/widgets/painted_rows.h"
#include "features/venues/domain/venue_list.h"

#include <QTableView>

class VenueTableHeader;
class VenueTableModel;
struct VenueCell;

class VenueTable : public PaintedRows<QTableView> {
public:
    using OpenVenue = std::function<void(const Shared<Venue> &)>;
    VenueTable(Scope &scope, QString tourId, OpenVenue openVenue, QWidget *parent = nullptr);

    void showVenues(const QList<Shared<Venue>> &venues); // from the first one on: the user has asked for others
    QList<Shared<Venue>> inSight() const;
    void hold(const HeldVenues &venues); // those that are in sight don't move

protected:
    RowPlace placeAt(const QPoint &position) const override; // a tick or a button is a control
    QString toolTipAt(const RowPlace &place) const override;
    QModelIndex firstReached() const override;
    void press(const RowPlace &place) override;
    void pressByKey(const QModelIndex &index) override;
    bool canPress() const override { return !isReadOnly; }
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    class Delegate;
    void followTour();
    void fit();
    void showColumn(VenueColumn column);
    void paintCell(QPainter &painter, const QRect &box, const QModelIndex &index) const;

    Scope &scope;
    const QString tourId;
    const OpenVenue openVenue;
    VenueTableModel *const venues;
    VenueTableHeader *const header;
    Shared<Tour> tour;
    bool isReadOnly = false;
};
