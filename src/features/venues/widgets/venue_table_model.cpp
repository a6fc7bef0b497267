#include "features/venues/widgets/venue_table_model.h"

#include "features/tours/domain/venue.h"

void VenueTableModel::setVenues(QList<Shared<Venue>> now) {
    Q_EMIT layoutAboutToBeChanged({}, VerticalSortHint); // the columns keep their widths
    const QModelIndexList known = persistentIndexList();
    const auto before = std::exchange(venues, std::move(now));
    QModelIndexList moved;
    for (const QModelIndex &place : known) moved << index(rowOf(*before[place.row()]), place.column());
    changePersistentIndexList(known, moved);
    Q_EMIT layoutChanged({}, VerticalSortHint);
}

int VenueTableModel::rowOf(const Venue &wanted) const {
    const auto same = std::ranges::find(venues, &wanted, [](const auto &venue) { return venue.get(); });
    if (same != venues.end()) return int(same - venues.begin());
    const auto changed = std::ranges::find_if(venues, [&wanted, key = wanted.key()](const auto &venue) {
        return venue->venueId == wanted.venueId && venue->key() == key; // a key is made for few of them
    });
    return changed == venues.end() ? -1 : int(changed - venues.begin());
}

void VenueTableModel::setMarks(VenueMarks now) {
    if (now == marks) return;
    marks = std::move(now);
    if (!venues.isEmpty()) Q_EMIT dataChanged(index(0, 0), index(rowCount() - 1, venueColumns - 1));
}

VenueCell VenueTableModel::cell(const QModelIndex &index) const {
    return cellOf(*venue(index), VenueColumn(index.column()), marks);
}

QVariant VenueTableModel::data(const QModelIndex &index, int role) const {
    if (role == Qt::DisplayRole) return cell(index).text;
    if (role == Qt::CheckStateRole && VenueColumn(index.column()) == VenueColumn::Saved)
        return cell(index).isTicked ? Qt::Checked : Qt::Unchecked;
    return {};
}

QVariant VenueTableModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation == Qt::Vertical || role != Qt::DisplayRole) return {};
    return labelOf(VenueColumn(section));
}
