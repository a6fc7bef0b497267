#include "features/shared/widgets/workspace_filters.h"

bool isFilterActive(const QList<WorkspaceFilter> &filters, const QString &selected) {
    return selected != "all" && !selected.isEmpty() && !filters.isEmpty() && selected != filters.first().key;
}

void WorkspaceFilters::setFilters(const QList<WorkspaceFilter> &filters, const QString &selected) {
    QList<SearchFilter> entries;
    for (const WorkspaceFilter &filter : filters)
        entries.append({filter.key, QString("%1 (%2)").arg(filter.label).arg(filter.count)});
    setMenu(entries, selected, isFilterActive(filters, selected));
}

#include "moc_workspace_filters.cpp"
