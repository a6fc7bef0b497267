#include "features/venues/domain/research_choices.h"

#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/tour_note.h"

namespace {

const QString cityNote = "Wizard Filter City", searchedNote = "Wizard Full Searched Cities",
              typesNote = "Wizard Filter Venue Types", unknownTypesNote = "Wizard Filter Unknown Venue Types";

QStringList partsOf(const QString &content, QChar separator) {
    QStringList parts;
    for (const QString &part : content.split(separator))
        if (!part.trimmed().isEmpty()) parts << part.trimmed();
    return parts;
}

void addNew(QStringList &list, const QStringList &entries) {
    for (const QString &entry : entries)
        if (!list.contains(entry)) list << entry;
}

QStringList citiesIn(const QString &content) {
    QStringList cities = partsOf(content, content.contains('|') ? '|' : ',');
    cities.removeIf(&isCountryName);
    return cities;
}

} // namespace

ResearchChoices ResearchChoices::of(const QList<Shared<TourNote>> &notes) {
    ResearchChoices choices;
    for (const auto &note : notes) {
        if (note->title == searchedNote) {
            choices.searchedCities.clear();
            addNew(choices.searchedCities, partsOf(note->content, '|'));
        }
        if (note->title == cityNote) addNew(choices.cities, citiesIn(note->content));
        if (note->title == typesNote) addNew(choices.venueTypes, partsOf(note->content, '|'));
        if (note->title == unknownTypesNote) choices.includesUnknownTypes = note->content.trimmed().toLower() == "true";
    }
    return choices;
}

bool findMore(const ResearchChoices &these, const ResearchChoices &those) {
    if (those.venueTypes.isEmpty()) return false; // it looked for all
    if (these.venueTypes.isEmpty() || (these.includesUnknownTypes && !those.includesUnknownTypes)) return true;
    return std::ranges::any_of(these.venueTypes,
                               [&those](const QString &type) { return !those.venueTypes.contains(type); });
}

QString citiesAsNote(const QStringList &cities) {
    const bool isLoneWithComma = cities.size() == 1 && cities.first().contains(',');
    return cities.join('|') + (isLoneWithComma ? "|" : "");
}

std::function<Tour(Tour tour)> changeOfChoices(std::function<void(ResearchChoices &choices)> edit) {
    const auto noteFor = [](const QString &title) { return TourNote{.title = title}; };
    return [edit = std::move(edit), ofCities = noteFor(cityNote), ofSearched = noteFor(searchedNote),
            ofTypes = noteFor(typesNote), ofUnknown = noteFor(unknownTypesNote)](Tour tour) {
        const ResearchChoices before = ResearchChoices::of(tour.notes);
        ResearchChoices choices = before;
        edit(choices);
        if (findMore(choices, before)) choices.searchedCities.clear();
        const auto write = [&tour](const TourNote &ifNew, const QString &content) {
            tour = withNoteContent(std::move(tour), ifNew, content);
        };
        if (choices.cities != before.cities) write(ofCities, citiesAsNote(choices.cities));
        if (choices.searchedCities != before.searchedCities) write(ofSearched, choices.searchedCities.join('|'));
        if (choices.venueTypes != before.venueTypes) write(ofTypes, choices.venueTypes.join('|'));
        if (choices.includesUnknownTypes != before.includesUnknownTypes)
            write(ofUnknown, choices.includesUnknownTypes ? "true" : "false");
        return tour;
    };
}
