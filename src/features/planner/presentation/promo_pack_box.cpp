#include "features/planner/presentation/promo_pack_box.h"

#include "core/platform/file_dialogs.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/mail/providers/promo_pack_provider.h"
#include "features/shared/widgets/choice_chip.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>

namespace {

QLayout *tip(AppIcon icon, const QString &text) {
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addWidget(new IconLabel(icon, {.color = &AppTheme::primary, .size = 16}));
    row->addWidget(new TextLabel(text), 1);
    return row;
}

QWidget *makeTips(std::function<void()> close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::m);
    auto *motto = new QHBoxLayout;
    motto->setSpacing(Space::m);
    motto->addWidget(new IconLabel(AppIcon::trend, {.color = &AppTheme::primary, .size = 24}));
    motto->addWidget(new TextLabel("Velquarin helps you plan. You close the deal.", {.weight = 700}), 1);
    column->addLayout(motto);
    column->addWidget(new TextLabel(
        "While Velquarin can automate most of your tour planning, it cannot guarantee that a venue will accept your "
        "booking inquiry. A compelling promo pack is your best tool for selling the show."));
    column->addSpacing(Space::s);
    column->addWidget(new TextLabel("What is an EPK?", {.role = TextRole::titleMedium}));
    column->addWidget(new TextLabel(
        "An EPK (Electronic Press Kit) is a PDF, document, or file that contains all your best promotional "
        "information—everything a venue needs to book you with confidence."));
    column->addSpacing(Space::s);
    column->addWidget(new TextLabel("Tips for an Effective EPK:", {.role = TextRole::titleMedium}));
    const std::pair<AppIcon, const char *> tips[] = {
        {AppIcon::video, "Links to live performance videos"},
        {AppIcon::headphones, "Spotify / Apple Music numbers & links"},
        {AppIcon::group, "Social media following stats"},
        {AppIcon::news, "Press clips and reviews"},
        {AppIcon::camera, "Professional photos"},
        {AppIcon::festival, "Past notable shows or festivals"},
    };
    for (const auto &[icon, text] : tips) column->addLayout(tip(icon, text));
    column->addSpacing(Space::s);
    column->addWidget(new TextLabel("Attach your promo pack below to automatically include it in your booking emails.",
                                    {.color = &AppTheme::hint, .italic = true}));
    auto *done = new Button("Got it", {.kind = ButtonKind::text});
    done->setDefault(true);
    QObject::connect(done, &Button::clicked, content, std::move(close));
    column->addWidget(done, 0, Qt::AlignRight);
    return content;
}

} // namespace

void showPromoPackTips(QWidget *context) {
    const TextLook heading{
        .role = TextRole::titleLarge, .weight = 700, .size = textStyle(TextRole::titleLarge).size + 5};
    const AppDialogOptions options{.badge = AppIcon::attach,
                                   .titleView = new TextLabel("Selling the Gig", heading),
                                   .maxWidth = 500,
                                   .maxHeight = 580};
    (void)CustomAppDialog::show<bool>(context, options, [](auto close) { return makeTips([close] { close(); }); });
}

QWidget *makePromoPackChip(const QString &path, const QString &removal, std::function<void()> remove) {
    auto *chip = new ChoiceChip(path.section('/', -1), path);
    chip->addBefore(new IconLabel(AppIcon::document, {.color = &AppTheme::hint, .size = 18}));
    chip->addBehind(new RemoveButton(removal, std::move(remove)));
    return chip;
}

PromoPackBox::PromoPackBox(Scope &scope, QString tour)
    : Card({.radius = Radius::control}),
      scope(scope),
      tourId(std::move(tour)),
      select(new Button({}, {.kind = ButtonKind::filled,
                             .icon = AppIcon::attach,
                             .background = QColor(0xFF34D399),
                             .foreground = QColor(Qt::black),
                             .minimumHeight = ButtonHeight::row})) {
    auto *help =
        new IconButton(AppIcon::info, "What is a promo pack?", {.foreground = &AppTheme::hint, .iconSize = 18});
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::xs);
    heading->addWidget(new TextLabel("Attach Your Promo Pack (EPK)", {.weight = 700}));
    heading->addWidget(help);
    heading->addStretch();
    files = new WrapLayout;
    files->addWidget(select);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::l, Space::s, Space::l, Space::l);
    column->addLayout(heading);
    column->addWidget(new TextLabel("Select a file (PDF, ZIP, etc.) to attach to booking inquiries.",
                                    {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    column->addSpacing(Space::m);
    column->addLayout(files);

    connect(help, &Button::clicked, this, [this] { showPromoPackTips(this); });
    connect(select, &Button::clicked, this, [this] { (void)select->busyWhile(pick()); });
    scope.watch(promoPackProvider(tourId), this, [this](const QString &path) { show(path); });
    scope.watch(tourRightsProvider(tourId), this,
                [this](const TourRights &rights) { select->setEnabled(!rights.isReadOnly); });
}

void PromoPackBox::show(const QString &path) {
    select->setText(path.isEmpty() ? "Select File" : "Change File");
    if (file) {
        file->hide();
        file->deleteLater(); // it may have been pressed just now
        file = nullptr;
    }
    if (path.isEmpty()) return;
    file = makePromoPackChip(path, "Attach no promo pack",
                             [this] { scope.notifier(promoPackProvider(tourId)).choose({}); });
    files->addWidget(file);
}

Task<> PromoPackBox::pick() {
    const auto path = co_await scope.read(fileDialogsProvider)->openOne({.title = "Select Your Promo Pack"});
    if (path) scope.notifier(promoPackProvider(tourId)).choose(*path);
}
