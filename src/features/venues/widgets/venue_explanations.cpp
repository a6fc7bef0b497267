#include "features/venues/widgets/venue_explanations.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QBoxLayout>

namespace {

void explain(QWidget *context, const DialogHead &head, const QString &agreement,
             const std::function<void(QBoxLayout *column)> &addTexts) {
    const AppDialogOptions options{.badge = head.badge, .title = head.title, .maxWidth = 400};
    (void)CustomAppDialog::show<bool>(context, options, [&](const auto &close) {
        auto *content = new QWidget;
        auto *column = new QVBoxLayout(content);
        column->setSpacing(Space::m);
        addTexts(column);
        column->addSpacing(Space::s);
        auto *agree = new Button(agreement, {.kind = ButtonKind::filled});
        agree->setDefault(true);
        QObject::connect(agree, &Button::clicked, content, [close] { close(); });
        column->addWidget(agree);
        return content;
    });
}

} // namespace

void explainFreeDates(QWidget *context) {
    explain(context, {AppIcon::eventDone, "Available Dates Information"}, "Got it", [](QBoxLayout *column) {
        column->addWidget(new TextLabel(
            "Available dates are based on publicly available information for each venue and do not guarantee "
            "availability. For example, it's possible that a gig has been booked on one of these dates that a venue "
            "hasn't got around to adding to their website yet."));
        column->addWidget(new TextLabel(
            "Velquarin uses publicly available information as a starting point for discussions with venues."));
    });
}

void explainAddressStates(QWidget *context) {
    struct State {
        QString label, text;
        ThemeColor ink;
        bool isWarning = false;
    };
    const ThemeColor good = contactLook(true).ink, doubtful = confirmationLook(false).ink;
    const QList<State> states{
        {"Verified", "The email address definitely exists and is safe to send to.", good},
        {"Risky",
         "The email address likely exists, but the server catches all incoming emails. It is generally safe to send, "
         "but not guaranteed.",
         doubtful, true},
        {"Unverified", "We haven't checked this email yet.", doubtful},
        {"Contact not found", "We tried to find a valid email but couldn't verify one after multiple attempts.",
         AppColors::errorText},
    };
    explain(context, {AppIcon::verified, "Verification Statuses"}, "Close", [&states](QBoxLayout *column) {
        for (const State &state : states) {
            auto *entry = new QVBoxLayout;
            entry->setSpacing(2);
            auto *heading = new QHBoxLayout;
            heading->setSpacing(Space::xs);
            if (state.isWarning) heading->addWidget(new IconLabel(AppIcon::warning, {.color = state.ink, .size = 16}));
            heading->addWidget(new TextLabel(state.label, {.color = state.ink, .weight = 700}), 1);
            entry->addLayout(heading);
            entry->addWidget(new TextLabel(state.text, {.size = 12}));
            column->addLayout(entry);
        }
    });
}
