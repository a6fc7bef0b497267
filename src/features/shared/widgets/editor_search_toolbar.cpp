#include "features/shared/widgets/editor_search_toolbar.h"

void EditorSearchToolbar::setFilters(const QList<EditorSearchFilter> &filters, const QString &selected) {
    setMenu(filters, selected, false);
}

#include "moc_editor_search_toolbar.cpp"
