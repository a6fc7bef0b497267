#include "features/venues/widgets/venue_contact_view.h"

#include "core/platform/opener.h"
#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/research/domain/social_sites.h"
#include "features/shared/widgets/web_view_dialog.h"
#include "features/venues/widgets/venue_explanations.h"

#include <QBoxLayout>

namespace {

class AgeSign : public QWidget { // as at the door: "18+"
public:
    explicit AgeSign(const QString &age) : text(age + "+") {
        setFixedSize(scaled(28), scaled(28));
        setAccessibleName("From " + age + " years on");
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        paintBox(painter, rect(),
                 {.fill = Qt::white, .border = QColor(0xFFDC2626), .radius = height() / 2., .borderWidth = 2.5});
        paintText(painter, rect(), text, {.size = 11, .weight = 800, .color = Qt::black});
    }

private:
    const QString text;
};

QWidget *makeRow(AppIcon icon, const QList<QWidget *> &parts) {
    auto *row = new QWidget;
    auto *line = new QHBoxLayout(row);
    line->setSpacing(Space::s);
    line->addWidget(new IconLabel(icon, {.color = &AppTheme::hint, .size = 16}));
    for (QWidget *part : parts) line->addWidget(part);
    line->addStretch();
    return row;
}

Pill *makeWarning() {
    const StateLook look = confirmationLook(false);
    return new Pill("Risky",
                    {.icon = AppIcon::warning, .color = look.ink, .background = look.fill, .border = look.border});
}

Pill *makeAgeText(const QString &age) {
    auto *text = new Pill(age);
    text->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    text->setMinimumWidth(1); // a long one is cut
    return text;
}

const ButtonLook smallIcon{.foreground = &AppTheme::hint, .minimumHeight = ButtonHeight::inText};

} // namespace

VenueContactView::VenueContactView(Scope &scope)
    : scope(scope),
      about(new TextLabel({}, {.size = 12, .maxLines = 3})),
      person(new TextLabel({}, {.color = &AppTheme::selectedTab, .size = 13, .maxLines = 1})),
      phone(new TextLabel({}, {.size = 13, .maxLines = 1})),
      website(new TextLabel({}, {.size = 13, .maxLines = 1})),
      risky(makeWarning()),
      notFound(new Pill(
          "Contact not found",
          {.color = AppColors::errorText, .background = AppColors::errorBackground, .border = &AppTheme::error})),
      explain(new IconButton(AppIcon::info, "What this means", smallIcon)),
      link(new Button({}, {.kind = ButtonKind::text,
                           .padding = QSize(0, 2),
                           .weight = 500,
                           .fontSize = 13,
                           .minimumHeight = 0,
                           .alignment = Qt::AlignLeft | Qt::AlignVCenter})),
      mailRow(makeRow(AppIcon::mail, {person, risky, notFound, explain})),
      phoneRow(makeRow(AppIcon::call, {phone})),
      pageRow(makeRow(AppIcon::link, {link, website})) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::xs);
    for (QWidget *part : QWidgetList{about, mailRow, phoneRow, pageRow}) column->addWidget(part);
    link->setMinimumWidth(1); // a long address is cut
    connect(explain, &Button::clicked, this, [this] { explainAddressStates(this); });
    connect(link, &Button::clicked, this, [this] { followLink(this->scope, page); });
}

void VenueContactView::setVenue(const Venue &venue) {
    const VenueContact contact = VenueContact::of(venue);
    about->setText(contact.about);
    about->setVisible(!contact.about.isEmpty());
    showAddress(contact);
    phone->setText(contact.phone);
    phoneRow->setVisible(!contact.phone.isEmpty());
    showWebsite(contact.website);
    QList<SocialProfile> pages = profilesOf(venue);
    pages.removeIf([](const SocialProfile &profile) { return !webPageAt(profile.address).isValid(); });
    showSigns(contact.minimumAge, pages);
}

void VenueContactView::showAddress(const VenueContact &contact) {
    person->setText(contact.person);
    person->setVisible(!contact.person.isEmpty());
    risky->setVisible(contact.address == AddressState::Risky);
    notFound->setVisible(contact.address == AddressState::NotFound);
    explain->setVisible(contact.address != AddressState::Fine);
    mailRow->setVisible(!contact.person.isEmpty() || contact.address != AddressState::Fine);
}

void VenueContactView::showWebsite(const QString &address) {
    page = webPageAt(address);
    link->setText(QString(address).replace('&', "&&"));
    link->setVisible(page.isValid());
    website->setText(address);
    website->setVisible(!page.isValid());
    pageRow->setVisible(!address.isEmpty());
}

// Found on pages of strangers, it may lead anywhere.
void VenueContactView::openProfile(const QUrl &address) {
    const auto isOnNetwork = [](const QUrl &page) { return isSocialUrl(page.toString()); };
    if (isOnNetwork(address))
        (void)showWebViewDialog(this, scope, address, false, isOnNetwork);
    else
        followLink(scope, address);
}

// Where the venue can be looked at, behind the age from which people are let in.
void VenueContactView::showSigns(const QString &age, const QList<SocialProfile> &pages) {
    if (age == minimumAge && pages == profiles) return;
    minimumAge = age;
    profiles = pages;
    delete std::exchange(signs, nullptr);
    if (age.isEmpty() && pages.isEmpty()) return;
    signs = new QWidget;
    auto *row = new QHBoxLayout(signs);
    row->setSpacing(Space::xs);
    bool isNumber = false;
    (void)age.toUInt(&isNumber);
    if (!age.isEmpty()) row->addWidget(isNumber ? static_cast<QWidget *>(new AgeSign(age)) : makeAgeText(age));
    for (const SocialProfile &profile : pages) {
        auto *open = new IconButton(profile.icon, profile.site, smallIcon);
        connect(open, &Button::clicked, this, [this, address = webPageAt(profile.address)] { openProfile(address); });
        row->addWidget(open);
    }
    row->addStretch();
    layout()->addWidget(signs);
    continueTabOrder(link, signs);
}
