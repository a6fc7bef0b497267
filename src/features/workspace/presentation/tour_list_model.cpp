#include "features/workspace/presentation/tour_list_model.h"

void TourListModel::setTours(TourRefs now) {
    Q_EMIT layoutAboutToBeChanged();
    const QModelIndexList known = persistentIndexList();
    QStringList ids;
    for (const QModelIndex &index : known) ids << tour(index)->id;
    tours = std::move(now);
    QModelIndexList moved;
    for (const QString &id : ids) moved << indexOf(id);
    changePersistentIndexList(known, moved);
    Q_EMIT layoutChanged();
}

QModelIndex TourListModel::indexOf(const QString &tourId) const {
    for (int row = 0; row < rowCount(); ++row)
        if (tours[row]->id == tourId) return index(row);
    return {};
}

QVariant TourListModel::data(const QModelIndex &index, int role) const {
    const Tour &shown = *tour(index);
    if (role == Qt::DisplayRole) return shown.name;
    if (role == Qt::AccessibleDescriptionRole) return shown.artist;
    return {};
}
