#pragma once
// Venues for a table. What the view knows of a row, such as that the keyboard has reached it, stays with the venue when
// others come and go.
#include "features/venues/domain/venue_cells.h"

#include <QAbstractTableModel>

class VenueTableModel : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;
    void setVenues(QList<Shared<Venue>> venues);
    void setMarks(VenueMarks marks);

    const QList<Shared<Venue>> &shown() const { return venues; }
    const Shared<Venue> &venue(const QModelIndex &index) const { return venues[index.row()]; }
    VenueCell cell(const QModelIndex &index) const;

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(venues.size()); }
    int columnCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : venueColumns; }
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    int rowOf(const Venue &venue) const; // -1 when it isn't listed
    QList<Shared<Venue>> venues;
    VenueMarks marks;
};
