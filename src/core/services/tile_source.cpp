#include "core/services/tile_source.h"

#include "core/async/thread_sanitizer.h"
#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/platform/folders.h"
#include "core/services/introduction.h"
#include "core/values/picture.h"

#include <QGuiApplication>
#include <QNetworkDiskCache>
#include <QNetworkReply>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

constexpr int mostAtOnce = 6; // as many connections as browsers open
constexpr qint64 mostOnDisk = 200'000'000, largestTile = 1'000'000;
constexpr int largestSide = 2 * tileSide; // of a server for high-density screens
constexpr auto silence = 20s, longest = 60s, firstPause = 10s, longestPause = 300s;
constexpr qsizetype leastKept = 64'000; // kilobytes

// So that painting it is no more than copying it.
QImage readyToPaint(const QImage &picture, int side) {
    if (picture.isNull()) return {};
    const auto format = picture.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32;
    QImage converted = picture.convertToFormat(format);
    if (converted.size() == QSize(side, side)) return converted;
    return converted.scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

} // namespace

class TileDownloads : public QObject {
public:
    using Deliver = std::function<void(const MapTile &tile, const QImage &picture)>;
    TileDownloads(const TileSource::Needs &needs, Deliver deliver)
        : server(needs.server),
          introduction(needs.introduction),
          folder(needs.folder),
          side(needs.side),
          deliver(std::move(deliver)) {}

    void load(const MapTile &tile) { load(tile, QNetworkRequest::PreferNetwork); }

private:
    void load(const MapTile &tile, QNetworkRequest::CacheLoadControl control) {
        const QString path = QString("/%1/%2/%3.png").arg(tile.zoom).arg(tile.column).arg(tile.row);
        QNetworkRequest request(webAddress(server, path.toLatin1()));
        request.setRawHeader("User-Agent", introduction);
        request.setTransferTimeout(int(std::chrono::milliseconds(silence).count()));
        request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false); // see http_client.cpp
        request.setAttribute(QNetworkRequest::CacheLoadControlAttribute, control);
        request.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual);
        request.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);

        QNetworkReply *reply = connections().get(request);
        QTimer::singleShot(longest, reply, &QNetworkReply::abort);
        connect(reply, &QNetworkReply::downloadProgress, reply, [reply](qint64 arrived, qint64) {
            if (arrived > largestTile) QTimer::singleShot(0, reply, &QNetworkReply::abort);
        });
        connect(reply, &QNetworkReply::finished, this, [this, reply, tile, control] {
            reply->deleteLater();
            if (reply->error() == QNetworkReply::NoError) return deliver(tile, pictureIn(*reply));
            if (control != QNetworkRequest::AlwaysCache) return load(tile, QNetworkRequest::AlwaysCache);
            deliver(tile, {});
        });
    }

    QImage pictureIn(QNetworkReply &reply) {
        const QImage picture = readyToPaint(readPicture(reply.readAll(), largestSide), side);
        if (picture.isNull()) network->cache()->remove(reply.url()); // the sign-in page of a hotel, say
        return picture;
    }

    QNetworkAccessManager &connections() { // made in the thread that uses them
        if (network) return *network;
        network = std::make_unique<QNetworkAccessManager>();
        auto *disk = new QNetworkDiskCache;
        disk->setCacheDirectory(folder);
        disk->setMaximumCacheSize(mostOnDisk);
        network->setCache(disk);
        return *network;
    }

    const QUrl server;
    const QByteArray introduction;
    const QString folder;
    const int side;
    const Deliver deliver;
    std::unique_ptr<QNetworkAccessManager> network;
};

TileSource::TileSource(Needs given)
    : needs(std::move(given)),
      downloads(new TileDownloads(needs,
                                  [this](const MapTile &tile, const QImage &picture) {
                                      const auto arrive = [this, tile, picture] { take(tile, picture); };
                                      QMetaObject::invokeMethod(this, handedOver(arrive), Qt::QueuedConnection);
                                  })),
      pictures(leastKept),
      pause(firstPause) {
    downloads->moveToThread(&thread);
    connect(&thread, &QThread::finished, downloads, &QObject::deleteLater);
    connect(needs.connectivity.get(), &Connectivity::changed, this, &TileSource::retry);
    thread.start();
}

TileSource::~TileSource() {
    thread.quit();
    thread.wait();
}

void TileSource::want(const QObject *map, const QList<MapTile> &tiles) {
    if (wanted.value(map) == tiles) return;
    if (tiles.isEmpty())
        wanted.remove(map);
    else
        wanted[map] = tiles;
    qsizetype inSight = 0;
    for (const auto &each : std::as_const(wanted)) inSight += each.size();
    const qsizetype kilobytes = qsizetype(needs.side) * needs.side * 4 / 1000 + 1;
    pictures.setMaxCost(std::max(leastKept, 2 * inSight * kilobytes)); // with the way back, and other zooms
    load();
}

std::optional<MapTile> TileSource::nextTile() const {
    for (const auto &tiles : wanted)
        for (const MapTile &tile : tiles)
            if (!pictures.contains(tile) && !loading.contains(tile) && !failed.contains(tile)) return tile;
    return {};
}

void TileSource::load() {
    while (loading.size() < mostAtOnce) {
        const auto tile = nextTile();
        if (!tile) return;
        loading << *tile;
        QMetaObject::invokeMethod(downloads,
                                  handedOver([downloads = downloads, tile = *tile] { downloads->load(tile); }));
    }
}

void TileSource::take(const MapTile &tile, const QImage &picture) {
    loading.remove(tile);
    if (picture.isNull()) {
        failed << tile;
        (void)retryLater();
    } else {
        pictures.insert(tile, new QImage(picture), picture.sizeInBytes() / 1000);
        pause = firstPause;
        Q_EMIT changed();
    }
    load();
}

Task<> TileSource::retryLater() {
    if (std::exchange(isRetrying, true)) co_return;
    debugPrint("Some of the map can't be loaded");
    const auto now = pause;
    pause = std::min<std::chrono::seconds>(2 * pause, longestPause);
    co_await needs.clock->delay(now);
    isRetrying = false;
    retry();
}

void TileSource::retry() {
    failed.clear();
    load();
}

std::shared_ptr<TileSource> installedTileSource(Ref &ref) {
    const Installation installation = ref.read(installationProvider);
    return std::make_shared<TileSource>(
        TileSource::Needs{.server = installation.tiles,
                          .introduction = introduction(installation.agentName, installation),
                          .folder = ref.read(foldersProvider).applicationData + "/map",
                          .side = int(std::lround(tileSide * qGuiApp->devicePixelRatio())),
                          .clock = ref.read(clockProvider),
                          .connectivity = ref.read(platformConnectivityProvider)});
}

#include "moc_tile_source.cpp"
