#include "features/shared/widgets/search_bar.h"

#include "core/theme/app_style.h"
#include "core/widgets/button.h"
#include "core/widgets/open_below.h"
#include "core/widgets/text_field.h"

#include <QActionGroup>
#include <QBoxLayout>
#include <QMenu>

SearchBar::SearchBar(const QString &hint, const QString &text, QWidget *parent)
    : QWidget(parent),
      search(new TextField({.hint = hint, .text = text, .icon = AppIcon::search, .clearToolTip = "Clear search"})),
      button(new IconButton(AppIcon::filter, "Filter")),
      menu(new QMenu(this)) {
    menu->setProperty(entryHeightProperty, 48);
    auto *row = new QHBoxLayout(this);
    row->setSpacing(Space::s);
    row->addWidget(search, 1);
    row->addWidget(button, 0, Qt::AlignVCenter);
    button->hide(); // until there are filters
    connect(search, &TextField::textEdited, this, &SearchBar::searchChanged);
    connect(button, &Button::clicked, menu, [this] { openBelow(menu, button, Qt::RightEdge); });
}

void SearchBar::setMenu(const QList<SearchFilter> &filters, const QString &selected, bool isActive) {
    button->setVisible(!filters.isEmpty());
    button->setLook({.kind = ButtonKind::icon,
                     .icon = AppIcon::filter,
                     .foreground = isActive ? &AppTheme::selectedTab : &AppTheme::text});
    menu->clear();
    delete menu->findChild<QActionGroup *>();
    auto *group = new QActionGroup(menu);
    for (const SearchFilter &filter : filters) {
        QAction *action = menu->addAction(filter.label, this, [this, key = filter.key] { Q_EMIT filterChosen(key); });
        action->setCheckable(true);
        action->setChecked(filter.key == selected);
        group->addAction(action);
    }
}

#include "moc_search_bar.cpp"
