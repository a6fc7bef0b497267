#include "features/venues/widgets/venue_form.h"

#include "core/widgets/button.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/tours/domain/venue.h"

#include <QBoxLayout>

AppDialogOptions dialogAbout(const Venue &venue, const QString &title, AppIcon icon) {
    return {.badge = icon, .title = title, .subtitle = venue.venueName, .maxWidth = 420};
}

QLayout *saveButtons(std::function<void()> cancel, std::function<Task<>()> save) {
    auto *cancelling = new Button("Cancel", {.kind = ButtonKind::outlined});
    auto *saving = new Button("Save Changes", {.kind = ButtonKind::filled});
    saving->setDefault(true);
    QObject::connect(cancelling, &Button::clicked, cancelling, std::move(cancel));
    QObject::connect(saving, &Button::clicked, saving,
                     [saving, save = std::move(save)] { (void)saving->busyWhile(save()); });
    return dialogButtons({cancelling, saving});
}
