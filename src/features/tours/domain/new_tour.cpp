#include "features/tours/domain/new_tour.h"

#include "features/artists/domain/artist.h"

JsonObject NewTour::fields() const {
    JsonObject fields{
        {"name", name},          {"artist", artist.name},
        {"artistId", artist.id}, {"primaryArtistSlugs", Json::List()},
        {"artistGenre", Json()}, {"artistImageUrl", artist.imageUrl},
        {"color", "none"},       {"startCity", Json()},
        {"endCity", Json()},
    };
    write(dates, fields);
    return fields;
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
