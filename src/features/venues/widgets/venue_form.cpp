#include "features/venues/widgets/venue_form.h"

#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/icon_badge.h"
#include "features/tours/domain/venue.h"

#include <QBoxLayout>

AppDialogOptions dialogAbout(const Venue &venue, const QString &title, AppIcon icon) {
    auto *heading = new QWidget;
    auto *lines = new QVBoxLayout(heading);
    lines->addWidget(new TextLabel(title, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1}));
    lines->addWidget(new TextLabel(venue.venueName, {.role = TextRole::bodySmall, .maxLines = 1}));
    return {.titleView = heading,
            .leading = iconBadge(icon),
            .maxWidth = 420,
            .contentPadding = QMargins(Space::xl, 0, Space::xl, Space::xl),
            .titlePadding = QMargins(Space::xl, Space::m, Space::s, Space::s)};
}

QLayout *saveButtons(std::function<void()> cancel, std::function<Task<>()> save) {
    const QSize padding(Space::l, Space::m);
    auto *cancelling = new Button("Cancel", {.kind = ButtonKind::outlined, .padding = padding});
    auto *saving = new Button("Save Changes", {.kind = ButtonKind::filled, .padding = padding});
    saving->setDefault(true);
    QObject::connect(cancelling, &Button::clicked, cancelling, std::move(cancel));
    QObject::connect(saving, &Button::clicked, saving,
                     [saving, save = std::move(save)] { (void)saving->busyWhile(save()); });
    return dialogButtons({cancelling, saving});
}
