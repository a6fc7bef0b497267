#include "features/planner/presentation/template_view.h"

#include "core/widgets/button.h"
#include "features/mail/domain/booking_text.h"
#include "features/mail/widgets/booking_best_practices.h"
#include "features/planner/presentation/promo_pack_box.h"

namespace {

QWidget *makeTips() {
    auto *tips = new Button("Tips for writing a booking email", {.kind = ButtonKind::text,
                                                                 .icon = AppIcon::help,
                                                                 .padding = QSize(8, 4),
                                                                 .fontSize = 13,
                                                                 .iconSize = 18,
                                                                 .minimumHeight = ButtonHeight::row});
    tips->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    QObject::connect(tips, &Button::clicked, tips, [tips] { showBookingBestPractices(tips); });
    return tips;
}

} // namespace

TemplateView::TemplateView(Scope &scope, const QString &tourId, QWidget *parent)
    : TourTemplateSection(scope, tourId,
                          {.kind = EmailKind::Booking,
                           .title = "Booking Inquiry Template",
                           .description = "Edit the message used for booking inquiries.",
                           .variables = bookingVariables(),
                           .makeHeader = &makeTips,
                           .makeFooter = [&scope, tourId] { return new PromoPackBox(scope, tourId); }},
                          parent) {}
