#pragma once
#include "features/shared/widgets/search_bar.h"

struct WorkspaceFilter {
    QString key; // "all" filters nothing
    QString label;
    int count = 0;
};

bool isFilterActive(const QList<WorkspaceFilter> &filters, const QString &selected);

// Searches and filters the list of a workspace page.
class WorkspaceFilters : public SearchBar {
    Q_OBJECT
public:
    using SearchBar::SearchBar;
    void setFilters(const QList<WorkspaceFilter> &filters, const QString &selected);
};
