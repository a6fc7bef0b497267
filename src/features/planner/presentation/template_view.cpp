#include "features/planner/presentation/template_view.h"

#include "features/mail/domain/booking_text.h"
#include "features/mail/providers/promo_pack_provider.h"
#include "features/planner/presentation/promo_pack_box.h"
#include "features/settings/domain/email_templates.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/email_template_section.h"
#include "features/tours/presentation/tour_text.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>

namespace {

// Older versions put the names into square brackets.
TourText bookingTemplate(std::function<QString()> otherwise) {
    const TourText note = noteText(templateNoteTitle(EmailKind::Booking));
    return {.read =
                [note, otherwise](const Tour &tour) {
                    const QString text = note.read(tour).remove('[').remove(']');
                    return text.isEmpty() ? otherwise() : text;
                },
            .write = note.write};
}

} // namespace

TemplateView::TemplateView(Scope &scope, const QString &tour, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      tourId(tour),
      body(new TextController({}, this)),
      keeper(new TourTextKeeper(scope, tourId, bookingTemplate([this] { return defaultTemplate(); }), *body)) {
    (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
    scope.watch(promoPackProvider(tourId), this, [](const QString &) {}); // keeps it while the section is made anew
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        if (isReadOnly != rights.isReadOnly) make(rights.isReadOnly);
    });
}

void TemplateView::make(bool onlyLooks) {
    isReadOnly = onlyLooks;
    delete section;
    EmailTemplateSectionSpec spec{.title = "Booking Inquiry Template",
                                  .description = "Edit the message used for booking inquiries.",
                                  .variables = bookingVariables(),
                                  .onFocusLost = [this] { keeper->store(); },
                                  .readOnly = onlyLooks,
                                  .footer = new PromoPackBox(scope, tourId)};
    if (!onlyLooks) spec.onReset = [this] { (void)resetBookingTemplate(); };
    auto *made = new EmailTemplateSection(scope, *body, spec);
    made->expand();
    layout()->addWidget(section = made);
}

QString TemplateView::defaultTemplate() const {
    const auto settings = scope.read(settingsProvider).data;
    return emailTemplate(EmailKind::Booking, !settings || settings->isArtistBooking, settings);
}

Task<> TemplateView::resetBookingTemplate() {
    if (!co_await showConfirmationDialog(this, "Reset Template?",
                                         "Are you sure you want to reset the email template to the default? This will "
                                         "overwrite your current changes.",
                                         "Reset", {.isDestructive = true}))
        co_return;
    body->setText(defaultTemplate());
    keeper->store();
}
