#pragma once
// Keeps artists' pictures in the installation's storage zone. Its operations never fail: they log what went wrong.
#include "core/http/http_client.h"
#include "core/platform/connectivity.h"
#include "core/platform/installation.h"

class BunnyCdnService : public QObject {
public:
    BunnyCdnService(Installation::ImageStorage storage, std::shared_ptr<Connectivity> connectivity);

    Task<std::optional<QString>> uploadImage(QByteArray image, QString fileName); // the picture's public address
    Task<bool> deleteImage(QString publicAddress); // false also for a picture that lies elsewhere

private:
    HttpRequest storageRequest(const QByteArray &method, const QByteArray &path) const;

    const Installation::ImageStorage storage;
    HttpClient client;
};

std::shared_ptr<BunnyCdnService> makeBunnyCdnService(Ref &ref);
inline constexpr Service<BunnyCdnService> bunnyCdnServiceProvider{&makeBunnyCdnService};
