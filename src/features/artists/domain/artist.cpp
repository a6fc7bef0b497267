#include "features/artists/domain/artist.h"

#include "core/utils/file_name.h"
#include "core/utils/parsers.h"
#include "core/values/fields.h"

namespace {

bool isArchived(const Json &value) { return value.text() == u"true" || value == Json(1); }

const Fields<Artist> fields{
    {"id", &Artist::id, as::text},
    {"name", &Artist::name, asName},
    {"genre", &Artist::genre, as::text},
    {"imageUrl", &Artist::imageUrl, as::text},
    {"bio", &Artist::bio, as::text},
    {"color", &Artist::color, as::text},
    {"isArchived", &Artist::isArchived, isArchived},
};

bool belongsInSlug(QChar c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-'; }

} // namespace

Artist Artist::fromMap(const Json &map) { return fields.read(map); }
JsonObject Artist::toMap() const { return fields.write(*this); }

QString Artist::toString() const {
    return "Artist(id: " + id + ", name: " + name + ", genre: " + Json(genre).text() +
           ", isArchived: " + Json(isArchived).text() + ")";
}

QString ArtistSearchResult::slug() const {
    const QString words = name.toLower().replace(' ', '-');
    QString latin = words;
    latin.removeIf([](QChar c) { return !belongsInSlug(c); });
    const bool isName = std::ranges::any_of(latin, [](QChar c) { return c.isLetter(); });
    return QString::number(dataId) + "-" + (isName ? latin : fileNamePart(words, {}).remove('.'));
}
