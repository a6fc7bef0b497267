#include "features/tours/domain/research_choices.h"

#include "features/tours/domain/country_aliases.h"

namespace {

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
        if (note->title == "Wizard Full Searched Cities") {
            choices.searchedCities.clear();
            addNew(choices.searchedCities, partsOf(note->content, '|'));
        }
        if (note->title == "Wizard Filter City") addNew(choices.cities, citiesIn(note->content));
        if (note->title == "Wizard Filter Venue Types") addNew(choices.venueTypes, partsOf(note->content, '|'));
        if (note->title == "Wizard Filter Unknown Venue Types")
            choices.includesUnknownTypes = note->content.trimmed().toLower() == "true";
    }
    return choices;
}

QString citiesAsNote(const QStringList &cities) {
    const bool isLoneWithComma = cities.size() == 1 && cities.first().contains(',');
    return cities.join('|') + (isLoneWithComma ? "|" : "");
}
