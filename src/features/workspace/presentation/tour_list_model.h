#pragma once
// Tours for a list view. What the view knows of a row, such as that the keyboard has reached it, stays with the tour
// when others come and go.
#include "features/tours/domain/tour_listing.h"

#include <QAbstractListModel>

class TourListModel : public QAbstractListModel {
public:
    using QAbstractListModel::QAbstractListModel;
    void setTours(TourRefs tours);
    const Shared<Tour> &tour(const QModelIndex &index) const { return tours[index.row()]; }
    QModelIndex indexOf(const QString &tourId) const; // invalid when it isn't listed

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(tours.size()); }
    QVariant data(const QModelIndex &index, int role) const override;

private:
    TourRefs tours;
};
