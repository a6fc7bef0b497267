#include "features/promotion/widgets/release_creator.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/promotion/providers/release_writing.h"
#include "features/promotion/widgets/choice_card.h"
#include "features/promotion/widgets/press_contact_fields.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/editor_heading.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"

#include <QButtonGroup>

namespace {

// The form may be another one by then: that of a page which was opened anew.
Task<> generate(Scope &scope, QString tourId, ReleaseOrder order) {
    if (co_await generatePressRelease(scope, tourId, order))
        scope.notifier(releaseDraftProvider(tourId)).edit([](ReleaseDraft &draft) { draft.isOpen = false; });
}

} // namespace

ReleaseCreator::ReleaseCreator(Scope &scope, QString tour, std::function<void()> closeCreator)
    : Card({.radius = Radius::large}), scope(scope), tourId(std::move(tour)), close(std::move(closeCreator)) {
    auto *heading =
        new EditorHeading({.title = "Create press release",
                           .subtitle = "Choose the tour or show to promote, then add your contact details and notes.",
                           .closable = true});
    connect(heading, &EditorHeading::closeRequested, this, [this] { close(); });
    auto *column = columnIn(this, Space::l);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(heading);
    column->addWidget(guarded(scope, tourId, makeForm()));
    column->addLayout(makeButtons());
    scope.watch(tourProvider(tourId), this, [this](const auto &) { showShows(); });
    scope.watch(dateFormatProvider, this, [this](const auto &) { showShows(); });
}

// ---- its parts ----

QWidget *ReleaseCreator::makeForm() {
    shows = new CustomDropdown<QString>(
        {.label = "Show",
         .onChanged = [this](const QString &key) { edit([&key](ReleaseOrder &order) { order.show = key; }); },
         .hint = "Select a Show",
         .contentPadding = {14, 12}});
    if (!order().isForShow) shows->hide();
    auto *guidance = new TextField({.label = "Custom Press Release Guidance",
                                    .hint = "e.g., Focus on new single release, sold-out milestones, special guests...",
                                    .text = order().guidance,
                                    .lines = 3});
    connect(guidance, &TextField::textChanged, this,
            [this](const QString &text) { edit([&text](ReleaseOrder &order) { order.guidance = text; }); });
    auto *form = new QWidget;
    auto *column = columnIn(form, Space::l);
    column->addWidget(makeScopes());
    column->addWidget(shows);
    column->addWidget(makeContact());
    column->addWidget(guidance);
    return form;
}

QWidget *ReleaseCreator::makeScopes() {
    auto *choices = new QButtonGroup(this);
    const QList<QWidget *> cards{new ChoiceCard(*choices, 0, "Entire Tour"),
                                 new ChoiceCard(*choices, 1, "Specific Show")};
    choices->button(order().isForShow ? 1 : 0)->setChecked(true);
    connect(choices, &QButtonGroup::idClicked, this, [this](int choice) {
        edit([choice](ReleaseOrder &order) { order.isForShow = choice == 1; });
        shows->setVisible(choice == 1);
    });
    auto *scopes = new QWidget;
    auto *column = columnIn(scopes, Space::s);
    column->addWidget(new TextLabel("Press Release Scope", {.weight = 600}));
    column->addWidget(
        new ResponsiveFormFields(cards, {.minFieldWidth = 150, .spacing = Space::m, .runSpacing = Space::s}));
    return scopes;
}

QWidget *ReleaseCreator::makeContact() {
    auto *box = new Card({.background = &AppTheme::surface, .radius = Radius::control});
    auto *column = columnIn(box, Space::l);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(new TextLabel("Media Contact Info (Included on Release)", {.weight = 600}));
    column->addWidget(new PressContactFields(scope, tourId));
    return box;
}

QLayout *ReleaseCreator::makeButtons() {
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined, .minimumHeight = ButtonHeight::main});
    auto *create =
        new Button("Generate Press Release",
                   {.kind = ButtonKind::filled, .icon = AppIcon::generate, .minimumHeight = ButtonHeight::main});
    connect(cancel, &Button::clicked, this, [this] { close(); });
    connect(create, &Button::clicked, this, [this] { (void)generate(scope, tourId, order()); });
    scope.watch(releaseWorkProvider(tourId), create,
                [create](const WorkProgress &work) { create->setBusy(work.isRunning); });
    auto *row = new WrapLayout(nullptr, {Space::m, Space::s}, Qt::AlignRight);
    row->addWidget(cancel);
    row->addWidget(guarded(scope, tourId, create));
    return row;
}

// ---- what it offers and does ----

void ReleaseCreator::showShows() {
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) return;
    const DateFormat date = scope.read(dateFormatProvider);
    QList<DropdownItem<QString>> items;
    QSet<QString> known;
    for (const auto &show : showsIn(*tour)) {
        const QString key = showKey(*show);
        if (known.contains(key)) continue;
        known << key;
        items.append({key, date(show->date) + ": " + show->venueName + ", " + show->locationName});
    }
    shows->setItems(items);
    const QString chosen = order().show;
    shows->setValue(known.contains(chosen) ? std::optional(chosen) : std::nullopt);
}

ReleaseOrder ReleaseCreator::order() const { return scope.read(releaseDraftProvider(tourId)).order; }

void ReleaseCreator::edit(const std::function<void(ReleaseOrder &)> &edit) {
    scope.notifier(releaseDraftProvider(tourId)).edit([&edit](ReleaseDraft &draft) { edit(draft.order); });
}
