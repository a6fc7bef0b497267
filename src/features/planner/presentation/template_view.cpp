#include "features/planner/presentation/template_view.h"

#include "core/widgets/button.h"
#include "features/inquiries/widgets/booking_template_editing.h"
#include "features/mail/domain/booking_text.h"
#include "features/mail/providers/promo_pack_provider.h"
#include "features/mail/widgets/booking_best_practices.h"
#include "features/planner/presentation/promo_pack_box.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/email_template_section.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>

namespace {

QWidget *makeTips() {
    auto *tips = new Button("Tips for writing a booking email", {.kind = ButtonKind::text,
                                                                 .icon = AppIcon::help,
                                                                 .padding = QSize(8, 4),
                                                                 .fontSize = 13,
                                                                 .iconSize = 18,
                                                                 .minimumHeight = 32});
    tips->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    QObject::connect(tips, &Button::clicked, tips, [tips] { showBookingBestPractices(tips); });
    return tips;
}

} // namespace

TemplateView::TemplateView(Scope &scope, const QString &tour, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(tour), booking(new BookingTemplateEditing(scope, tourId, this)) {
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
                                  .onFocusLost = [this] { booking->store(); },
                                  .readOnly = onlyLooks,
                                  .header = makeTips(),
                                  .footer = new PromoPackBox(scope, tourId)};
    if (!onlyLooks) spec.onReset = [this] { (void)resetBookingTemplate(); };
    auto *made = new EmailTemplateSection(scope, booking->text(), spec);
    made->expand();
    layout()->addWidget(section = made);
}

Task<> TemplateView::resetBookingTemplate() {
    if (co_await showConfirmationDialog(this, "Reset Template?",
                                        "Are you sure you want to reset the email template to the default? This will "
                                        "overwrite your current changes.",
                                        "Reset", {.isDestructive = true}))
        booking->reset();
}
