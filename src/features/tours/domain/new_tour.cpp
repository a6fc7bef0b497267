#include "features/tours/domain/new_tour.h"

JsonObject NewTour::fields() const {
    return {
        {"name", name},
        {"artist", artist.name},
        {"artistId", artist.id},
        {"startDate", DateTime(firstDay).toIso()},
        {"endDate", DateTime(lastDay).toIso()},
        {"selectedDates", Json::List()},
        {"selectionMode", "range"},
        {"ruleDays", Json::List()},
        {"ruleFrequency", 1},
        {"primaryArtistSlugs", Json::List()},
        {"artistGenre", Json()},
        {"artistImageUrl", artist.imageUrl},
        {"color", "none"},
        {"startCity", Json()},
        {"endCity", Json()},
    };
}

Artist artistNamed(const QString &name, const QList<Shared<Artist>> &artists) {
    const QString wanted = name.trimmed();
    for (const auto &artist : artists)
        if (artist->name.compare(wanted, Qt::CaseInsensitive) == 0) return *artist;
    return {.name = wanted};
}

QString tourNameProblem(const QString &name, const TourRefs &tours) {
    const QString wanted = name.trimmed();
    if (wanted.isEmpty()) return "Please enter a tour name";
    for (const auto &tour : tours)
        if (tour->name.trimmed().compare(wanted, Qt::CaseInsensitive) == 0)
            return "A tour with this name already exists";
    return {};
}
