#include "core/services/tour_plan_pages.h"

#include "core/services/text_pages.h"
#include "core/typesetting/text_block.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

constexpr PageFormat format{.size = {a4.height(), a4.width()}, .margin = 36};
constexpr double millimetre = 72 / 25.4;
constexpr double padding = 12, dayBox = 40;
constexpr double textLeft = padding + dayBox + 12, textWidth = format.width() - textLeft - padding;

const QColor dark(0xFF424242), grey(0xFF616161), lightGrey(0xFF757575);

using LabelledTexts = std::initializer_list<std::pair<const char *, std::optional<QString>>>;

QString joined(const LabelledTexts &texts) {
    QStringList parts;
    for (const auto &[label, text] : texts)
        if (text && !text->isEmpty()) parts << label + *text;
    return parts.join(" | ");
}

Block line(const QString &text, const TypeStyle &style, double width = textWidth) {
    return setText({{withPlainQuotes(text), style}}, width);
}

Block setHead(const Tour &tour) {
    const double width = format.width();
    Block head = line(tour.name, {.size = 18, .isBold = true}, width) + space(4) +
                 line(tour.artist, {.size = 14, .color = grey}, width);
    const QString people = joined({{"Manager: ", tour.tourManager}, {"Agent: ", tour.bookingAgent}});
    if (!people.isEmpty()) head += space(8) + setText({{people, {.size = 10, .color = lightGrey}}}, width);
    return head + space(20);
}

Block setSummary(const QString &rationale) {
    if (rationale.trimmed().isEmpty()) return {};
    const double width = format.width();
    const StyledText text{withPlainQuotes(rationale), {.size = 10, .isItalic = true, .color = grey}};
    return withNext(line("Tour Summary", {.size = 12, .color = lightGrey}, width) + rule(width, 8, 0.5)) +
           setText({text}, width, {.align = LineAlign::Justify, .leading = 2}) + space(5 * millimetre + 20);
}

// ---- A day ----

Block setDayBox(const ItineraryItem &day) {
    const TextSetting middle{.align = LineAlign::Center};
    const Block content = setText({{"DAY", {.size = 8, .color = lightGrey}}}, dayBox, middle) +
                          setText({{QString::number(day.day),
                                    {.size = 14, .isBold = true, .color = isShow(day) ? QColor(Qt::black) : grey}}},
                                  dayBox, middle);
    return filled({dayBox, dayBox}, 8, isShow(day) ? QColor(0xFFEEEEEE) : QColor(0xFFF5F5F5), content);
}

Block setActivity(const ItineraryItem &day) {
    const TypeStyle style{.size = 10, .color = lightGrey};
    if (!day.confirmed) return line(day.activity, style);
    const StyledText word{"CONFIRMED", {.size = 8, .isBold = true, .color = QColor(0xFF2E7D32)}};
    const double width = widthOf(word) + 1;
    const Block text = setText({word}, width);
    const QSizeF size(width + 8, heightOf(text) + 4);
    const Block badge = filled(size, 4, QColor(0xFFC8E6C9), beside({{4, text}}));
    const double left = size.width() + 8;
    const Block activity = line(day.activity, style, textWidth - left);
    const double above = (size.height() - std::min(size.height(), heightOf(activity))) / 2;
    return beside({{0, badge}, {left, space(above) + activity}});
}

Block setDetail(const QString &label, const std::optional<QString> &text) {
    if (!text || text->isEmpty()) return {};
    return space(4) + setText({{label, {.size = 10, .isBold = true, .color = grey}},
                               {withPlainQuotes(*text), {.size = 10, .color = grey}}},
                              textWidth);
}

QString timesOf(const ShowSchedule &show) {
    return joined({{"Load-In: ", show.loadInTime},
                   {"Soundcheck: ", show.soundcheckTime},
                   {"Doors: ", show.doorsTime},
                   {"Support: ", show.supportTime},
                   {"Show: ", show.headlinerTime},
                   {"Curfew: ", show.curfewTime}});
}

QString contactsOf(const ShowSchedule &show) {
    return joined({{"Venue: ", show.venueContactName},
                   {"Ph: ", show.venueContactPhone},
                   {"Prod: ", show.productionContactName},
                   {"Ph: ", show.productionContactPhone}});
}

Block setShow(const ShowSchedule &show) {
    Block block;
    if (const QString times = timesOf(show); !times.isEmpty())
        block += space(6) + line(times, {.size = 10, .isBold = true, .color = dark});
    return block + setDetail("Contacts: ", contactsOf(show)) + setDetail("Parking: ", show.parkingInfo) +
           setDetail("Notes: ", show.notes) + setDetail("Tech: ", show.technicalNotes);
}

Block setDay(const ItineraryItem &day, const ShowSchedule *show, const DateFormat &dateFormat) {
    const bool hasVenue = !day.venueName.isEmpty();
    Block text = line(dateFormat(day.date), {.size = 12, .isBold = true, .color = QColor(0xFF1565C0)}) + space(2) +
                 setActivity(day) + space(4) +
                 line(hasVenue ? day.venueName : day.locationName, {.size = 14, .isBold = true}) + space(2);
    if (hasVenue && !day.locationName.isEmpty()) text += space(2) + line(day.locationName, {.size = 12, .color = grey});
    if (show) text += setShow(*show);
    if (!day.summary.isEmpty() && (!show || timesOf(*show).isEmpty()))
        text += space(4) + line(day.summary, {.size = 10, .isItalic = true, .color = lightGrey});
    if (day.notes && !day.notes->isEmpty())
        text += space(4) + line("Item Note: " + *day.notes, {.size = 10, .color = QColor(0xFFF44336)});
    const Block row = beside({{padding, setDayBox(day)}, {textLeft, text}});
    return undivided(space(padding) + row + space(padding) + rule(format.width(), 0.5, 0.5, QColor(0xFFE0E0E0))) +
           space(12);
}

} // namespace

TypesetDocument tourPlanPages(const Tour &tour, const TourPlan &plan, const QImage &map, const DateFormat &dateFormat) {
    Block content = setHead(tour);
    if (!map.isNull()) content += picture(map, {format.width(), 300}) + space(20);
    content += setSummary(plan.rationale);
    content += withNext(line("Tour Itinerary", {.size = 14, .isBold = true}, format.width()) +
                        rule(format.width(), 16, 1) + space(10));
    const DayVenues venues(tour);
    for (const auto &day : plan.itinerary) {
        const Shared<Venue> venue = isShow(*day) ? venues.saved(*day) : nullptr;
        content += setDay(*day, venue ? venue->confirmedSchedule.get() : nullptr, dateFormat);
    }
    return setOnPages(tour.name, format, content);
}
