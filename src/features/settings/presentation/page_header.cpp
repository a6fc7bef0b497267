#include "features/settings/presentation/page_header.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"

namespace {

constexpr int wideHeight = 90, narrowHeight = 56;

} // namespace

PageHeader makePageHeader(const QString &title, const QList<QWidget *> &actions, std::function<void()> goBack) {
    const PageHeader header{new QWidget, new TextLabel(title), new Pill};
    auto *back = new IconButton(AppIcon::arrowBack, "Back");
    QObject::connect(back, &Button::clicked, header.widget, std::move(goBack));
    auto *row = rowIn(header.widget, Space::s);
    row->addWidget(back);
    row->addWidget(header.title);
    row->addWidget(header.badge);
    row->addStretch(1);
    for (QWidget *action : actions) row->addWidget(action);
    const bool isCrowded = !actions.isEmpty(); // in a narrow window, where the name needs the room
    followWidth(header.widget, [=](bool wide) {
        header.badge->setVisible(wide || !isCrowded);
        header.widget->setMinimumHeight(wide ? wideHeight : narrowHeight);
        row->setContentsMargins(wide ? Space::page : Space::s, 0, wide ? Space::page : Space::s, 0);
        header.title->setLook(
            {.role = wide ? TextRole::headlineSmall : TextRole::titleMedium, .weight = 700, .maxLines = 1});
    });
    return header;
}
