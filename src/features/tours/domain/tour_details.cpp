#include "features/tours/domain/tour_details.h"

#include "core/values/fields.h"
#include "features/artists/domain/artist.h"
#include "features/tours/domain/tour_listing.h"

namespace {

// The days on which the rule falls. Weeks are counted from the start, not from Monday.
QList<DateTime> datesByRule(const TourDates &dates) {
    QList<DateTime> days;
    if (!dates.start || !dates.end) return days;
    const QDate first = dates.start->date();
    const qint64 count = first.daysTo(lastPlannedDay(first, dates.end->date())) + 1;
    for (qint64 i = 0; i < count; ++i) {
        const DateTime day = dates.start->addDays(i);
        if (i / 7 % dates.ruleFrequency == 0 && dates.ruleDays.contains(day.date().dayOfWeek())) days << day;
    }
    return days;
}

TourDates byRule(TourDates dates) {
    dates.selected = datesByRule(dates);
    return dates;
}

Shared<Artist> artistNamed(const QString &name, const QList<Shared<Artist>> &artists) {
    const QString wanted = name.trimmed().toLower();
    const auto found = std::ranges::find(artists, wanted, [](const auto &artist) { return artist->name.toLower(); });
    return found == artists.end() ? nullptr : *found;
}

Json orNull(const std::optional<QString> &text) { return text ? Json(*text) : Json(); }

} // namespace

TourDates inMode(TourDates dates, DateSelectionMode mode) {
    using enum DateSelectionMode;
    const DateSelectionMode before = std::exchange(dates.mode, mode);
    if (before == mode) return dates;
    dates.selected.clear();
    if (before == Specific || mode == Specific) dates.start = dates.end = std::nullopt;
    dates.ruleFrequency = std::max<qint64>(1, dates.ruleFrequency);
    return mode == Rule ? byRule(std::move(dates)) : dates;
}

TourDates withDays(TourDates dates, QList<QDate> days) {
    const bool isSpecific = dates.mode == DateSelectionMode::Specific;
    if (days.isEmpty() && !isSpecific) return dates;
    std::ranges::sort(days);
    dates.start = days.isEmpty() ? std::nullopt : std::optional(DateTime(days.first()));
    dates.end = days.isEmpty() ? std::nullopt : std::optional(DateTime(days.last()));
    dates.selected.clear();
    if (isSpecific)
        for (const QDate day : days) dates.selected << DateTime(day);
    return dates.mode == DateSelectionMode::Rule ? byRule(std::move(dates)) : dates;
}

TourDates withRuleDay(TourDates dates, qint64 weekday) {
    if (!dates.ruleDays.removeOne(weekday)) dates.ruleDays << weekday;
    std::ranges::sort(dates.ruleDays);
    return byRule(std::move(dates));
}

TourDates withRuleFrequency(TourDates dates, qint64 weeks) {
    dates.ruleFrequency = weeks;
    return byRule(std::move(dates));
}

QString problemOf(const TourDates &dates) {
    if (!dates.start || !dates.end) return "Tour dates are mandatory to create a tour.";
    if (dates.mode == DateSelectionMode::Range || !dates.selected.isEmpty()) return {};
    if (dates.mode == DateSelectionMode::Specific) return "Tour dates are mandatory to create a tour.";
    return dates.ruleDays.isEmpty() ? "Choose at least one weekday." : "None of these weekdays lies between the dates.";
}

void write(const TourDates &dates, JsonObject &fields) {
    fields.set("startDate", stored(dates.start));
    fields.set("endDate", stored(dates.end));
    fields.set("selectedDates", stored(dates.selected));
    fields.set("selectionMode", stored(dates.mode));
    fields.set("ruleDays", stored(dates.ruleDays));
    fields.set("ruleFrequency", dates.ruleFrequency);
}

TourDates datesIn(const JsonObject &fields) { return TourDetails::of(Tour::fromMap(fields)).dates; }

QString textOf(const TourDates &dates, const DateFormat &format) {
    if (!dates.start) return "Select Dates";
    const QString start = format(*dates.start), end = dates.end ? format(*dates.end) : "...";
    if (dates.mode != DateSelectionMode::Specific) return start + " - " + end;
    const QString count = QString::number(dates.selected.size());
    if (dates.end && dates.start->date() == dates.end->date()) return count + " date selected (" + start + ")";
    return count + " dates selected (" + start + " - " + end + ")";
}

bool isPast(const TourDates &dates, QDate today) {
    const auto isBefore = [today](const std::optional<DateTime> &day) { return day && day->date() < today; };
    return isBefore(dates.start) || isBefore(dates.end);
}

QString tourNameProblem(const QString &name, const TourRefs &tours) {
    const QString wanted = name.trimmed();
    if (wanted.isEmpty()) return "Please enter a tour name";
    for (const auto &tour : tours)
        if (tour->name.trimmed().compare(wanted, Qt::CaseInsensitive) == 0)
            return "A tour with this name already exists";
    return {};
}

TourDetails TourDetails::of(const Tour &tour) {
    return {.name = tour.name,
            .artist = tour.artist,
            .tourManager = tour.tourManager.value_or(QString()),
            .bookingAgent = tour.bookingAgent.value_or(QString()),
            .dates = {.mode = tour.selectionMode,
                      .start = tour.startDate,
                      .end = tour.endDate,
                      .selected = tour.selectedDates,
                      .ruleDays = tour.ruleDays,
                      .ruleFrequency = std::max<qint64>(1, tour.ruleFrequency)},
            .color = tour.color};
}

JsonObject TourDetails::changes(const Tour &tour, const QList<Shared<Artist>> &artists) const {
    const TourDetails before = of(tour);
    const QString formerId = tour.artistId.value_or(QString());
    const Shared<Artist> known = artistNamed(artist, artists);
    const QString artistId = known ? known->id : artist == before.artist ? formerId : QString();
    JsonObject fields;
    if (name != before.name) fields.set("name", name);
    if (artist != before.artist || artistId != formerId) {
        fields.set("artist", artist);
        fields.set("artistId", artistId);
    }
    const bool isAnother = artist.trimmed().compare(before.artist.trimmed(), Qt::CaseInsensitive) != 0;
    if (isAnother || describesAnotherArtist(tour, artists)) { // he has his own story
        fields.set("artistImageUrl", known ? orNull(known->imageUrl) : Json());
        fields.set("artistGenre", known ? orNull(known->genre) : Json());
        fields.set("artistBio", known ? orNull(known->bio) : Json());
    }
    if (tourManager != before.tourManager) fields.set("tourManager", tourManager);
    if (bookingAgent != before.bookingAgent) fields.set("bookingAgent", bookingAgent);
    if (color != before.color) fields.set("color", color);
    if (dates != before.dates) write(dates, fields);
    return fields;
}

TourDetailsProblems problemsOf(const TourDetails &details, const QString &tourId, TourRefs tours) {
    tours.removeIf([&tourId](const Shared<Tour> &tour) { return tour->id == tourId; });
    return {.name = details.name.trimmed().isEmpty() ? "Please enter a name" : tourNameProblem(details.name, tours),
            .artist = details.artist.isEmpty() ? "Please enter an artist" : QString()};
}
