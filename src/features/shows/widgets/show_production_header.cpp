#include "features/shows/widgets/show_production_header.h"

#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/editor_heading.h"
#include "features/tours/domain/itinerary.h"

namespace {

QWidget *makeDetail(AppIcon icon, const QString &text) {
    auto *detail = new QWidget;
    auto *row = rowIn(detail, Space::s);
    auto *sign = new QVBoxLayout;
    sign->setContentsMargins(0, 2, 0, 0);
    sign->addWidget(new IconLabel(icon, {.color = AppColors::subtleText, .size = 16}));
    sign->addStretch();
    row->addLayout(sign);
    row->addWidget(new TextLabel(text, {.maxLines = 2}), 1);
    return detail;
}

QString placeOf(const ItineraryItem &day) {
    const QString venue = day.venueName.trimmed().isEmpty() ? "Venue to be decided" : day.venueName;
    return day.locationName.isEmpty() ? venue : inLine(venue) + " · " + inLine(day.locationName);
}

} // namespace

ShowProductionHeader::ShowProductionHeader(const ShowProductionHeaderSpec &spec)
    : Card({.background = &AppTheme::surface, .radius = Radius::large, .shadows = AppStyles::shadowSubtle()}) {
    auto *column = columnIn(this, Space::l);
    column->setContentsMargins(Space::s, Space::l, Space::l, Space::l);
    auto *title = new QHBoxLayout;
    title->setSpacing(Space::s);
    title->setContentsMargins(spec.onBack ? 0 : Space::s, 0, 0, 0); // the arrow stands above the other icons
    if (spec.onBack) {
        auto *back = new IconButton(AppIcon::arrowBack, "Back to itinerary",
                                    {.iconSize = 22, .minimumHeight = ButtonHeight::row});
        connect(back, &Button::clicked, this, spec.onBack);
        title->addWidget(back);
    }
    title->addWidget(new EditorHeading({.title = spec.title}), 1);
    title->addWidget(new IconLabel(spec.icon, {.color = AppColors::subtleText, .size = 22}));
    column->addLayout(title);

    auto *details = new QVBoxLayout;
    details->setSpacing(Space::s);
    details->addWidget(makeDetail(AppIcon::place, placeOf(*spec.showDay)));
    auto *line = new WrapLayout(nullptr, {Space::xl, Space::s});
    line->addWidget(makeDetail(AppIcon::calendar, spec.dateFormat(spec.showDay->date)));
    if (!spec.artistName.isEmpty()) line->addWidget(makeDetail(AppIcon::artist, spec.artistName));
    details->addLayout(line);

    auto *chips = new WrapLayout(nullptr, {Space::s, Space::s});
    for (QWidget *chip : spec.chips) chips->addWidget(chip);
    auto *actions = new QVBoxLayout;
    if (spec.actions) actions->addWidget(spec.actions);
    for (QLayout *part : QList<QLayout *>{details, chips, actions}) {
        part->setContentsMargins(Space::s, 0, 0, 0);
        column->addLayout(part);
    }
}
