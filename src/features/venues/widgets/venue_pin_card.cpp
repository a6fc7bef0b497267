#include "features/venues/widgets/venue_pin_card.h"

#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/venues/domain/venue_facts.h"

#include <QBoxLayout>

namespace {

QWidget *fetchingMark() {
    auto *mark = new QWidget;
    auto *row = new QHBoxLayout(mark);
    row->setSpacing(Space::s);
    row->addWidget(new Spinner(12));
    row->addWidget(new TextLabel("Fetching...", {.role = TextRole::bodySmall, .italic = true}), 1);
    return mark;
}

} // namespace

VenuePinCard::VenuePinCard(Scope &scope, const QString &tourId, QWidget *parent)
    : Card({.radius = Radius::large, .shadows = AppStyles::shadowMedium()}, parent),
      name(new TextLabel({}, {.role = TextRole::titleSmall, .weight = 700, .maxLines = 2})),
      location(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 2})),
      mentions(new TextLabel({}, {.role = TextRole::bodySmall})),
      capacity(new TextLabel({}, {.role = TextRole::bodySmall, .maxLines = 2})),
      fetching(fetchingMark()),
      getCapacity(new Button("Get Capacity", {.kind = ButtonKind::outlined,
                                              .foreground = &AppTheme::textButton,
                                              .border = &AppTheme::textButton,
                                              .padding = QSize(Space::m, 4),
                                              .fontSize = 12,
                                              .minimumHeight = 28})),
      add(new Button({}, {.kind = ButtonKind::filled, .minimumHeight = ButtonHeight::row})) {
    setAttribute(Qt::WA_NoMousePropagation); // a click beside the buttons is none on the map
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    column->setSpacing(2);
    for (QWidget *each : {name, location, mentions}) column->addWidget(each);
    column->addSpacing(Space::xs);
    column->addWidget(guarded(scope, tourId, makeActions()));
    connect(getCapacity, &Button::clicked, this, &VenuePinCard::getCapacityClicked);
    connect(add, &Button::clicked, this, &VenuePinCard::addClicked);
}

QWidget *VenuePinCard::makeActions() {
    auto *edit = new IconButton(AppIcon::edit, "Edit Details", {.minimumHeight = ButtonHeight::inText});
    connect(edit, &Button::clicked, this, &VenuePinCard::editClicked);
    auto *actions = new QWidget;
    auto *column = new QVBoxLayout(actions);
    column->setSpacing(Space::s);
    auto *row = new QHBoxLayout;
    row->addWidget(capacity, 1);
    row->addWidget(fetching, 1);
    row->addWidget(getCapacity);
    row->addStretch();
    row->addWidget(edit);
    column->addLayout(row);
    column->addWidget(add);
    return actions;
}

void VenuePinCard::setContent(const Content &content) {
    const Venue &venue = *content.venue;
    name->setText(venue.venueName);
    location->setText(venue.location);
    mentions->setText(QString("Mentions: %1").arg(venue.mentionCount));
    capacity->setText("Capacity: " + venue.capacity.value_or(QString()));
    fetching->setVisible(content.isFetchingCapacity);
    capacity->setVisible(!content.isFetchingCapacity && !lacksCapacity(venue));
    getCapacity->setVisible(!content.isFetchingCapacity && lacksCapacity(venue));
    add->setText(content.isInTour ? "Added" : "Add to Tour");
    add->setIcon(content.isInTour ? AppIcon::check : AppIcon::add);
    add->setEnabled(!content.isInTour);
}

#include "moc_venue_pin_card.cpp"
