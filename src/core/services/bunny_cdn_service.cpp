#include "core/services/bunny_cdn_service.h"

#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/services/connection_retry_interceptor.h"
#include "core/services/hidden_failure.h"
#include "core/values/ids.h"

namespace {

const QString folder = "/artists/";

// Hosts are reached over TLS; a storage on the own machine names its scheme.
QUrl baseOf(const QString &host) { return QUrl(host.contains("://") ? host : "https://" + host); }

// With its dot, ".jpg" when there is none.
QString extensionOf(const QString &fileName) {
    const auto dot = fileName.lastIndexOf('.');
    return dot > 0 ? fileName.sliced(dot) : ".jpg";
}

// Empty unless the address names one picture: the storage deletes a folder with all that is in it.
QString pictureNamedBy(const QString &publicAddress) {
    const QString path = QUrl::fromEncoded(publicAddress.toUtf8()).path(QUrl::FullyDecoded);
    const QString name = path.startsWith(folder) ? path.sliced(folder.size()) : QString();
    return safePathPart(name) ? name : QString();
}

} // namespace

BunnyCdnService::BunnyCdnService(Installation::ImageStorage storage, std::shared_ptr<Connectivity> connectivity)
    : storage(std::move(storage)) {
    client.add(std::make_unique<ConnectionRetryInterceptor>(client, std::move(connectivity)));
}

HttpRequest BunnyCdnService::storageRequest(const QByteArray &method, const QByteArray &path) const {
    return {.method = method,
            .url = webAddress(baseOf(storage.host), '/' + segment(storage.zone) + path),
            .headers = {{"AccessKey", storage.accessKey.toLatin1()}}};
}

Task<std::optional<QString>> BunnyCdnService::uploadImage(QByteArray image, QString fileName) {
    const QByteArray path = folder.toLatin1() + segment(randomUuid() + extensionOf(fileName));
    auto request = storageRequest("PUT", path);
    setHeader(request.headers, "Content-Type", "application/octet-stream");
    request.body = image;
    try {
        const auto answer = co_await client.send(std::move(request));
        if ((answer.status == 200 || answer.status == 201) && hiddenFailureIn(answer).isEmpty())
            co_return QString::fromLatin1(webAddress(baseOf(storage.publicHost), path).toEncoded());
        debugPrint(QString("BunnyCDN Error: %1 - %2").arg(answer.status).arg(answer.json.text()));
    } catch (const std::exception &failure) {
        debugPrint("BunnyCDN Exception: " + QString::fromUtf8(failure.what()));
    }
    co_return std::nullopt;
}

Task<bool> BunnyCdnService::deleteImage(QString publicAddress) {
    if (storage.publicHost.isEmpty() || !publicAddress.contains(storage.publicHost)) co_return false;
    const QString name = pictureNamedBy(publicAddress);
    if (name.isEmpty()) co_return false;
    try {
        const QByteArray path = folder.toLatin1() + segment(name);
        const auto answer = co_await client.send(storageRequest("DELETE", path));
        co_return answer.status == 200 && hiddenFailureIn(answer).isEmpty();
    } catch (const std::exception &failure) {
        debugPrint("BunnyCDN Delete Exception: " + QString::fromUtf8(failure.what()));
        co_return false;
    }
}

std::shared_ptr<BunnyCdnService> makeBunnyCdnService(Ref &ref) {
    return std::make_shared<BunnyCdnService>(ref.read(installationProvider).images,
                                             ref.read(platformConnectivityProvider));
}
