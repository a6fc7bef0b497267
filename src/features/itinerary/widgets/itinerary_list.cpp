#include "features/itinerary/widgets/itinerary_list.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/scroll_view.h"
#include "features/itinerary/widgets/day_card.h"
#include "features/itinerary/widgets/itinerary_actions.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/row_drag.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>
#include <QKeyEvent>

ItineraryList::ItineraryList(Scope &scope, QString tour, DayScreens leadingTo, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      tourId(std::move(tour)),
      screens(std::move(leadingTo)),
      rows(new LazyRows([this](int place) { return makeCard(place); },
                        [this](int place) { return scaled(days[place].isShow ? 110 : 90); }, Space::m)),
      drag(new RowDrag(this, {.keyAt = [this](QPoint pointer) -> RowDrag::Key {
                                  const QPoint position = rows->mapFromGlobal(pointer);
                                  const bool isBeside = position.x() < 0 || position.x() >= rows->width();
                                  if (days.isEmpty() || isBeside || position.y() < 0) return {}; // below lies the last
                                  return days[rows->placeAt(position.y())].day;
                              },
                              .mark =
                                  [this](RowDrag::Key carried, RowDrag::Key target) {
                                      for (const qint64 day : std::exchange(marked, {}))
                                          if (DayCard *card = cardOf(day)) card->mark(DayCard::Mark::None);
                                      if (DayCard *card = cardOf(carried)) card->mark(DayCard::Mark::Carried, target);
                                      if (DayCard *card = cardOf(target)) card->mark(DayCard::Mark::Target);
                                      for (const RowDrag::Key day : {carried, target})
                                          if (day) marked << *day;
                                  },
                              .drop =
                                  [this](qint64 day, qint64 target) {
                                      (void)reorderItineraryItem(this->scope, this, tourId, day, target);
                                  }})) {
    auto *column = new QVBoxLayout(this);
    column->addWidget(rows);
    rights = scope.read(tourRightsProvider(tourId));
    scope.watch(dateFormatProvider, this, [this](const DateFormat &now) {
        format = now;
        showTour(this->scope.read(tourProvider(tourId)).value());
    });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &now) {
        const bool showsOthers = now.tabs != rights.tabs;
        rights = now;
        if (showsOthers) showTour(this->scope.read(tourProvider(tourId)).value());
        for (int place = 0; place < rows->count(); ++place)
            if (QWidget *card = rows->row(place)) static_cast<DayCard *>(card)->setReadOnly(rights.isReadOnly);
    });
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) { showTour(tour.value()); });
}

void ItineraryList::showTour(const Shared<Tour> &tour) {
    if (!tour) return;
    const auto carriedDay = [this] {
        const int place = drag->carried() ? placeOf(*drag->carried()) : -1;
        if (place < 0) return QStringList();
        return days[place].isShow ? days[place].title : QStringList(days[place].activity);
    };
    const QStringList carried = carriedDay();
    days = dayRows(*tour, format);
    for (DayRow &day : days) day.papers = papersUnder(rights.tabs, day.papers);
    QList<qint64> keys;
    for (const DayRow &day : std::as_const(days)) keys << day.day;
    rows->setKeys(keys);
    for (int place = 0; place < days.size(); ++place)
        if (QWidget *card = rows->row(place)) static_cast<DayCard *>(card)->setRow(days[place]);
    if (carriedDay() != carried) drag->cancel();
}

DayCard *ItineraryList::makeCard(int place) {
    auto *card = new DayCard(scope, tourId, screens,
                             {.grabbed =
                                  [this](DayCard *card, QPoint pointer) {
                                      drag->grab(card->day(), card->grab(), card->mapToGlobal(QPoint()), pointer);
                                  },
                              .pickedUp = [this](qint64 day) { drag->carried() ? drag->drop() : drag->pickUp(day); }},
                             days[place]);
    card->setReadOnly(rights.isReadOnly);
    return card;
}

int ItineraryList::placeOf(qint64 day) const {
    const auto found = std::ranges::find(days, day, &DayRow::day);
    return found == days.end() ? -1 : int(found - days.begin());
}

DayCard *ItineraryList::cardOf(std::optional<qint64> day) const {
    const int place = day ? placeOf(*day) : -1;
    return place < 0 ? nullptr : static_cast<DayCard *>(rows->row(place));
}

// ---- by keyboard ----

void ItineraryList::aimAt(int place) {
    place = std::clamp(place, 0, int(days.size()) - 1);
    rows->built(place);
    if (QScrollArea *area = scrollAreaAround(this)) {
        const QPoint centre = rows->mapTo(area->widget(), rows->boxOf(place).center());
        area->ensureVisible(centre.x(), centre.y(), 0, rows->boxOf(place).height());
    }
    drag->aim(days[place].day);
}

void ItineraryList::keyPressEvent(QKeyEvent *event) {
    if (!drag->carried()) return QWidget::keyPressEvent(event);
    const int place = placeOf(drag->target().value_or(*drag->carried()));
    switch (event->key()) {
    case Qt::Key_Up:
        return aimAt(place - 1);
    case Qt::Key_Down:
        return aimAt(place + 1);
    case Qt::Key_PageUp:
        return aimAt(place - 7);
    case Qt::Key_PageDown:
        return aimAt(place + 7);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return drag->drop();
    default:
        return QWidget::keyPressEvent(event);
    }
}
