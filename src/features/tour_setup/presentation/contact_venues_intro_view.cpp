#include "features/tour_setup/presentation/contact_venues_intro_view.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/page_width.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tour_setup/presentation/contact_venues_wizard.h"

#include <QBoxLayout>

ContactVenuesIntroView::ContactVenuesIntroView(Scope &scope, const QString &tourId, QWidget *parent) : QWidget(parent) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(Space::xl);
    column->addStretch(1);
    column->addWidget(new IconLabel(AppIcon::mail, {.color = &AppTheme::primary, .size = 64}), 0, Qt::AlignHCenter);
    column->addWidget(new TextLabel("Phase 2: Contact Venues",
                                    {.role = TextRole::headlineMedium, .weight = 700, .alignment = Qt::AlignCenter}));
    column->addWidget(new TextLabel(
        "Now that your tour dates and locations are set, the next critical step is to reach out to venues and secure "
        "your bookings. Velquarin will automate the heavy lifting of building emails, personalizing them for each "
        "venue, and tracking your communications. In the following steps, you will configure your baseline intro email "
        "and upload a Promo Pack (EPK) to present to booking buyers.",
        {.role = TextRole::bodyLarge, .lineHeight = 1.5, .alignment = Qt::AlignCenter}));
    auto *start = new Button("Start Contacting Venues", {.kind = ButtonKind::filled,
                                                         .background = &AppTheme::primary,
                                                         .foreground = QColor(0xFF111111),
                                                         .fontSize = 18,
                                                         .minimumHeight = ButtonHeight::main});
    start->setDefault(true);
    column->addWidget(start);
    column->addStretch(2);
    setLayout(inPageWidth(content, 800));
    connect(start, &Button::clicked, this, [this, &scope, tourId] { (void)contactVenues(scope, this, tourId); });
}

Task<> showContactVenuesIntro(QWidget *context, Scope &scope, QString tourId) {
    auto *back = new IconButton(AppIcon::arrowBack, "Back");
    const AppDialogOptions options{.leading = back, .showCloseButton = false, .fullScreen = true};
    co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        QObject::connect(back, &Button::clicked, back, [close] { close(); });
        return new ContactVenuesIntroView(scope, tourId);
    });
}
