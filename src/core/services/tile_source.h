#pragma once
// The pictures that maps are made of, from the installation's tile server:
//     tiles->want(this, {{4, 8, 5}, {4, 9, 5}}); // changed() tells that some have come
//     if (const QImage *picture = tiles->known({4, 8, 5})) painter.drawImage(box, *picture);
// They are kept on disk as that server allows, and shown from there when it can't be reached. Files, network and the
// reading of pictures have a thread of their own, so that a map moves smoothly meanwhile.
#include "core/async/clock.h"
#include "core/platform/connectivity.h"
#include "core/values/map_projection.h"

#include <QCache>
#include <QImage>
#include <QSet>
#include <QThread>
#include <QUrl>

class TileDownloads;

class TileSource : public QObject {
    Q_OBJECT
public:
    struct Needs {
        QUrl server;             // answers /{zoom}/{column}/{row}.png
        QByteArray introduction; // says there who asks
        QString folder;
        int side = tileSide; // of the pictures as they are painted, in pixels of the screen
        std::shared_ptr<Clock> clock;
        std::shared_ptr<Connectivity> connectivity;
    };
    explicit TileSource(Needs needs);
    ~TileSource() override;

    // All that a map shows, the most urgent first, in place of what it wanted before.
    void want(const QObject *map, const QList<MapTile> &tiles);
    const QImage *known(const MapTile &tile) const { return pictures.object(tile); } // valid until the next event
    bool hasFailed(const MapTile &tile) const { return failed.contains(tile); }      // it is tried again later

Q_SIGNALS:
    void changed();

private:
    std::optional<MapTile> nextTile() const;
    void load();
    void take(const MapTile &tile, const QImage &picture);
    Task<> retryLater();
    void retry();

    const Needs needs;
    QThread thread;
    TileDownloads *const downloads; // lives there
    QHash<const QObject *, QList<MapTile>> wanted;
    QSet<MapTile> loading, failed;
    QCache<MapTile, QImage> pictures; // by their size in kilobytes
    std::chrono::seconds pause;       // until the next attempt
    bool isRetrying = false;
};

std::shared_ptr<TileSource> installedTileSource(Ref &ref);
inline constexpr Service<TileSource> tileSourceProvider{&installedTileSource};
