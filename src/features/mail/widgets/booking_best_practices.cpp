#include "features/mail/widgets/booking_best_practices.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"

namespace {

struct Advice {
    AppIcon icon;
    QString title, description;
    QStringList tips;
};

const QList<Advice> &bestPractices() {
    static const QList<Advice> sections{
        {AppIcon::heading,
         "Clear Subject Lines",
         "Venues get hundreds of emails. Make yours stand out by being clear and professional.",
         {"Include Artist Name, Venue Name, and Date.",
          "Example: \"Booking Inquiry: [Artist Name] at [Venue Name] - [Date]\"",
          "Keep it concise to avoid being cut off on mobile devices."}},
        {AppIcon::person,
         "The Perfect Greeting",
         "Personalization goes a long way. If you know the booker's name, use it.",
         {"Hi [Contact Name] is always better than \"Hey there\".",
          "If you don't know the name, \"Hi [Venue Name] Team\" is a good fallback."}},
        {AppIcon::star,
         "The \"Hook\"",
         "Briefly explain why your artist is a good fit for their venue.",
         {"Mention similar artists who have played there.",
          "Highlight recent successes (sold-out shows, Spotify numbers, press).",
          "Keep the bio short—save the deep history for your EPK."}},
        {AppIcon::help,
         "The \"Ask\"",
         "Be specific about what you are looking for.",
         {"Provide a specific date or small range of dates.",
          "Mention if you are looking for a support slot or a headline show.",
          "Inquire about their standard deal/terms early to save time."}},
        {AppIcon::checkCircleOutline,
         "Professional Closing",
         "Make it easy for them to say yes.",
         {"Always include your contact information.", "Ensure your EPK/Promo Pack is attached or linked.",
          "Thank them for their time and consideration."}}};
    return sections;
}

QLayout *withMark(QWidget *mark, QWidget *text, int distance) {
    auto *row = new QHBoxLayout;
    row->setSpacing(distance);
    row->addWidget(mark, 0, Qt::AlignTop);
    row->addWidget(text, 1);
    return row;
}

QWidget *makeSection(const Advice &advice) {
    auto *section = new QWidget;
    auto *column = columnIn(section, 6);
    column->addLayout(withMark(new IconLabel(advice.icon, {.color = &AppTheme::primary, .size = 20}),
                               new TextLabel(advice.title, {.role = TextRole::titleMedium, .weight = 700}), Space::s));
    column->addWidget(new TextLabel(advice.description, {.color = &AppTheme::hint}));
    for (const QString &tip : advice.tips) {
        auto *bullet = new TextLabel("•", {.color = &AppTheme::primary, .weight = 700});
        auto *line = withMark(bullet, new TextLabel(tip), Space::s);
        line->setContentsMargins(Space::m, 0, 0, 0);
        column->addLayout(line);
    }
    return section;
}

QWidget *makeContent(const std::function<void()> &close) {
    auto *guide = new QWidget;
    auto *sections = columnIn(guide, 20);
    sections->setContentsMargins(0, 0, Space::m, Space::l);
    sections->addLayout(
        withMark(new IconLabel(AppIcon::trend, {.color = &AppTheme::primary, .size = 28}),
                 new TextLabel("How to get more bookings", {.role = TextRole::titleLarge, .weight = 700}), Space::m));
    sections->addWidget(new Divider);
    for (const Advice &advice : bestPractices()) sections->addWidget(makeSection(advice));

    auto *done = new Button("Got it", {.kind = ButtonKind::text});
    QObject::connect(done, &Button::clicked, done, close);
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::s);
    column->addWidget(new ScrollView(guide), 1);
    column->addWidget(new Divider);
    column->addWidget(done, 0, Qt::AlignRight);
    return content;
}

} // namespace

void showBookingBestPractices(QWidget *context) {
    (void)CustomAppDialog::show<bool>(
        context, {.badge = AppIcon::book, .title = "Booking Best Practices", .maxWidth = 600, .contentScrolls = false},
        [](auto close) { return makeContent([close] { close(); }); });
}
