#include "features/tours/data/venue_files.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/platform/make_own_folder.h"
#include "core/values/csv.h"
#include "core/values/ids.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/domain/venue_summary.h"

#include <QDir>

namespace {

const QString syncedVenues = "SyncedVenues.csv"; // what came from the web service

QString cachePath(const QString &folder) { return folder + "/venue_cache.json"; }

// In the order of the names, so that the summary is the same each time.
QStringList tablesIn(const QString &folder) {
    QStringList paths;
    const QDir data(folder + "/data");
    for (const QString &name : data.entryList(QDir::Files, QDir::Name))
        if (name.endsWith(".csv")) paths << data.filePath(name);
    return paths;
}

QStringList namesOf(const QStringList &tables) {
    QStringList names;
    for (const QString &path : tables) names << QFileInfo(path).completeBaseName();
    return names;
}

QString artistPath(const QString &folder, const QString &slug, const QStringList &slugs) {
    const QString table = artistTable(slug, slugs, namesOf(tablesIn(folder)));
    if (!safePathPart(table)) throw FileError("No table can have the name of the artist " + slug);
    return folder + "/data/" + table + ".csv";
}

QList<JsonObject> readTable(const QString &path) {
    QFile file(path);
    if (!file.exists()) return {};
    if (!file.open(QIODevice::ReadOnly)) throw FileError(path + ": " + file.errorString());
    const QByteArray text = file.readAll();
    const bool isWhole = file.error() == QFile::NoError; // else the rest would be lost
    if (!isWhole) throw FileError(path + ": " + file.errorString());
    return csvRows(QString::fromUtf8(text));
}

void writeTable(const QString &path, const QList<JsonObject> &rows) {
    if (!rows.isEmpty()) writeFileAtomically(path, csvText(rows).toUtf8());
}

QList<JsonObject> readTables(const QStringList &paths) {
    QList<JsonObject> rows;
    for (const QString &path : paths) rows << readTable(path);
    return rows;
}

QSet<QString> venuesIn(const QStringList &paths) { // their keys
    QSet<QString> keys;
    for (const JsonObject &row : readTables(paths)) keys << venueKeyOfRow(row);
    return keys;
}

VenuesByKey cachedVenues(const QString &folder) {
    VenuesByKey venues;
    const JsonFile cache = JsonFile::read(cachePath(folder));
    if (cache.state == JsonFile::Damaged)
        debugPrint("Error reading tour venue cache for " + QFileInfo(folder).fileName() + ": " + cache.problem);
    for (const auto &member : cache.content.map()) {
        try {
            venues.insert(member.key, shared(Venue::fromMap(member.value)));
        } catch (const ReadError &error) {
            debugPrint("Error reading tour venue cache for " + QFileInfo(folder).fileName() + ": " + error.what());
        }
    }
    return venues;
}

QList<Shared<Venue>> candidatesIn(const QString &folder, const Tour &tour) {
    auto venues = knownVenues(venueSummary(readTables(tablesIn(folder)), cachedVenues(folder), tour), tour);
    const auto saved = keysOf(tour.savedVenues);
    venues.removeIf([&saved](const Shared<Venue> &venue) { return saved.contains(venue->key()); });
    return venues;
}

// Those whom his table holds and no other research; where his table lies on another machine, those known for him alone.
QList<Shared<Venue>> onlyOfArtist(QList<Shared<Venue>> venues, const QString &folder, const Tour &tour,
                                  const QString &slug) {
    const QStringList slugs = tour.primaryArtistSlugs + tour.similarArtistSlugs;
    const QString data = folder + "/data/", name = artistNameOfSlug(slug).trimmed();
    const auto isName = [&name](const QString &other) {
        return other.trimmed().compare(name, Qt::CaseInsensitive) == 0;
    };
    const bool hasNamesake = std::ranges::any_of(
        slugs, [&](const QString &other) { return other != slug && isName(artistNameOfSlug(other)); });

    QStringList others = tablesIn(folder);
    const QString table = data + artistTable(slug, slugs, namesOf(others)) + ".csv";
    const QSet<QString> his = others.removeOne(table) ? venuesIn({table}) : QSet<QString>();
    others.removeOne(data + syncedVenues); // names what all research has found
    const QSet<QString> found = venuesIn(others);
    venues.removeIf([&](const Shared<Venue> &venue) {
        const bool isKnownForHim =
            !hasNamesake && !venue->artists.isEmpty() && std::ranges::all_of(venue->artists, isName);
        return found.contains(venue->key()) || !(isKnownForHim || his.contains(venue->key()));
    });
    return venues;
}

Venue cachedVenue(const Json &stored, const Venue &given) {
    try {
        return stored.isMap() ? Venue::fromMap(stored) : given;
    } catch (const ReadError &) {
        return given;
    }
}

} // namespace

Task<> VenueFiles::inTurn(TourKey tour, std::function<void()> work) {
    const auto unlessDeleted = [folder = folderOf(tour), work] {
        if (QFileInfo::exists(folder)) work(); // else research that goes on would bring it back
    };
    return changes.run(tour.text(), [unlessDeleted] { return onWorker(unlessDeleted); });
}

Task<> VenueFiles::change(TourKey tour, std::function<void()> work, QString failure) {
    try {
        co_await inTurn(tour, work);
    } catch (const std::runtime_error &error) {
        debugPrint(failure + QString::fromUtf8(error.what()));
    }
}

// ---- the summary ----

Task<QList<Shared<Venue>>> VenueFiles::processVenueData(QString userId, Shared<Tour> tour) {
    debugPrint("[LOG] Starting processVenueData for tourId: " + tour->id);
    const TourKey key{userId, tour->id};
    const auto summarise = [folder = folderOf(key), tour]() -> std::optional<QList<Shared<Venue>>> {
        const QStringList tables = tablesIn(folder);
        if (tables.isEmpty()) return {};
        return venueSummary(readTables(tables), cachedVenues(folder), *tour);
    };
    if (const auto found = co_await onWorker(summarise)) co_return *found;

    debugPrint("[LOG] No local CSV data found. Fetching from API...");
    QList<Shared<Venue>> venues;
    bool hasAnswered = true;
    try {
        putAll(venues, co_await askWebService(tour));
    } catch (const std::runtime_error &) {
        hasAnswered = false; // it is asked again the next time; the log has the reason
    }
    putAll(venues, tour->discoveredVenues);
    putAll(venues, tour->savedVenues);
    const auto keep = [path = folderOf(key) + "/data/" + syncedVenues, venues] {
        if (!QFile::exists(path)) writeTable(path, listedRows(venues));
    };
    if (hasAnswered) co_await change(key, keep, "[REPO] ❌ Error keeping the venues of the web service: ");
    co_return venues;
}

Task<QList<Shared<Venue>>> VenueFiles::candidates(QString userId, Shared<Tour> tour, QString onlyOfSlug) {
    const auto read = [folder = folderOf({userId, tour->id}), tour, onlyOfSlug] {
        const auto venues = candidatesIn(folder, *tour);
        return onlyOfSlug.isEmpty() ? venues : onlyOfArtist(venues, folder, *tour, onlyOfSlug);
    };
    try {
        co_return co_await onWorker(read);
    } catch (const std::runtime_error &error) {
        debugPrint("Error reading the candidates of " + tour->id + ": " + QString::fromUtf8(error.what()));
        co_return {};
    }
}

Task<QList<Shared<Venue>>> VenueFiles::askWebService(Shared<Tour> tour) {
    QList<Shared<Venue>> venues;
    if (!tour->primaryArtistSlugs.isEmpty()) {
        debugPrint("[LOG] Fetching venues for artists: [" + tour->primaryArtistSlugs.join(", ") + "]");
        QStringList artists;
        for (const QString &slug : tour->primaryArtistSlugs) artists << artistNameOfSlug(slug);
        venues = co_await api->fetchVenuesByArtists(artists);
        if (!venues.isEmpty())
            debugPrint(QStringLiteral("[LOG] Fetched %1 venues via artist search.").arg(venues.size()));
    }
    if (!venues.isEmpty()) co_return venues;
    venues = co_await api->fetchProcessedTourData(tour->id);
    debugPrint(QStringLiteral("[LOG] API returned %1 venues.").arg(venues.size()));
    co_return venues;
}

// ---- tables ----

Task<> VenueFiles::appendVenuesToCsv(TourKey tour, QString table, QList<Shared<Venue>> venues) {
    if (venues.isEmpty() || !safePathPart(table)) co_return;
    const auto work = [path = folderOf(tour) + "/data/" + table, table, venues] {
        const auto kind = table == syncedVenues ? TableOf::ListedVenues : TableOf::Mentions;
        const auto rows = rowsWithVenues(readTable(path), venues, kind);
        if (!rows) return;
        writeTable(path, *rows);
        debugPrint(QStringLiteral("[REPO] 💾 Appended/Updated %1 venues in %2").arg(rows->size()).arg(table));
    };
    co_await change(tour, work, "[REPO] ❌ Error appending venues to CSV: ");
}

Task<> VenueFiles::updateCsvsWithEnrichedData(TourKey tour) {
    const auto work = [folder = folderOf(tour)] {
        const VenuesByKey known = cachedVenues(folder);
        for (const QString &table : tablesIn(folder)) writeTable(table, enrichedRows(readTable(table), known));
    };
    co_await inTurn(tour, work);
}

Task<> VenueFiles::saveArtistCsv(TourKey tour, QString slug, QStringList slugs, QList<JsonObject> gigRows,
                                 bool sawEveryPage) {
    const auto work = [folder = folderOf(tour), slug, slugs, gigRows, sawEveryPage] {
        if (!makeOwnFolder(folder + "/data")) throw FileError(folder + "/data: it can't be made");
        const QString path = artistPath(folder, slug, slugs);
        writeTable(path, enrichedRows(rowsWithGigs(gigRows, readTable(path), sawEveryPage), cachedVenues(folder)));
    };
    co_await inTurn(tour, work);
}

Task<> VenueFiles::deleteArtistCsv(TourKey tour, QString slug, QStringList slugs) {
    const QString artist = artistNameOfSlug(slug);
    const auto work = [folder = folderOf(tour), slug, slugs, artist] {
        const QString path = artistPath(folder, slug, slugs);
        if (!QFile::exists(path)) return;
        if (!QFile::remove(path)) throw FileError(path + ": it can't be deleted");
        debugPrint("Deleted CSV for artist: " + artist);
    };
    co_await change(tour, work, "Error deleting artist CSV for " + artist + ": ");
}

Task<> VenueFiles::clearAllArtistData(TourKey tour) {
    const auto work = [folder = folderOf(tour)] {
        for (const QString &table : tablesIn(folder))
            if (!QFile::remove(table)) throw FileError(table + ": it can't be deleted");
    };
    co_await change(tour, work, "Error clearing all artist data: ");
}

// ---- the cache ----

Task<VenuesByKey> VenueFiles::readTourVenueCache(TourKey tour) {
    return onWorker([folder = folderOf(tour)] { return cachedVenues(folder); });
}

Task<> VenueFiles::changeCache(TourKey tour, std::function<void(JsonObject &cache)> edit) {
    const auto work = [folder = folderOf(tour), edit] {
        const JsonFile stored = JsonFile::read(cachePath(folder));
        if (stored.state == JsonFile::Damaged) setAside(cachePath(folder));
        JsonObject cache = stored.content.map();
        edit(cache);
        writeFileAtomically(cachePath(folder), Json(cache).toUtf8());
    };
    co_await inTurn(tour, work);
}

Task<> VenueFiles::updateVenuesInTourCache(TourKey tour, QList<Shared<Venue>> venues) {
    if (venues.isEmpty()) co_return;
    try {
        co_await changeCache(tour, [venues](JsonObject &cache) {
            for (const auto &venue : venues) cache.set(venue->key(), venue->toMap());
        });
    } catch (const std::runtime_error &error) {
        debugPrint("Error writing tour venue cache for " + tour.tourId + ": " + QString::fromUtf8(error.what()));
    }
}

Task<> VenueFiles::editVenuesInTourCache(TourKey tour, QList<Shared<Venue>> venues, VenueEdit edit) {
    if (venues.isEmpty()) co_return;
    co_await changeCache(tour, [venues, edit](JsonObject &cache) {
        for (const auto &venue : venues)
            cache.set(venue->key(), edit(cachedVenue(cache[venue->key()], *venue)).toMap());
    });
}

// ---- what research found ----

Task<> VenueFiles::saveVenueDiscoveryData(TourKey tour, QList<Shared<Venue>> venues) {
    if (venues.isEmpty()) co_return;
    co_await updateVenuesInTourCache(tour, venues);
    try {
        co_await updateCsvsWithEnrichedData(tour);
    } catch (const std::runtime_error &error) {
        debugPrint("[REPO] Error updating venue cache in wizard: " + QString::fromUtf8(error.what()));
    }
}

Task<> VenueFiles::saveLeadsToDiscovery(TourKey tour, QList<Shared<Venue>> venues) {
    co_await updateVenuesInTourCache(tour, venues);
    co_await appendVenuesToCsv(tour, "Discovered_Venues.csv", venues);
}
