#pragma once
#include "features/shared/widgets/search_bar.h"

using EditorSearchFilter = SearchFilter;

// Searches the lists of the sheet editors.
class EditorSearchToolbar : public SearchBar {
    Q_OBJECT
public:
    using SearchBar::SearchBar;
    void setFilters(const QList<EditorSearchFilter> &filters, const QString &selected);
};
