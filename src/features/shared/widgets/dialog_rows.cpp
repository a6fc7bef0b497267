#include "features/shared/widgets/dialog_rows.h"

#include "core/theme/app_theme.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/shown_window.h"

QWidget *dialogRows(const QWidget *context, DialogRows rows) {
    auto *column =
        new LazyRows(std::move(rows.make), [height = rows.usualHeight](int) { return scaled(height); }, rows.spacing);
    QList<qint64> keys;
    for (int place = 0; place < rows.count; ++place) keys << place;
    column->setKeys(keys);
    auto *list = new ScrollView(column);
    list->keepBarBeside();
    list->setMaximumHeight(shownWindow(context)->height() / 2);
    return list;
}
