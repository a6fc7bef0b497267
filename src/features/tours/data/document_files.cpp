#include "features/tours/data/document_files.h"

#include "core/async/on_worker.h"
#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/values/ids.h"
#include "features/tours/domain/saved_document.h"

#include <QFileInfo>
#include <QMimeDatabase>

namespace {

bool isPage(const QMimeType &type) { return type.inherits("text/html") || type.inherits("application/xhtml+xml"); }

} // namespace

bool isOfTypeInName(const QString &name, const QByteArray &content) {
    const QMimeDatabase types;
    const QMimeType told = types.mimeTypeForFile(name, QMimeDatabase::MatchExtension),
                    found = types.mimeTypeForData(content);
    if (content.isEmpty() || isPage(found)) return isPage(told) && !content.isEmpty();
    if (told.isDefault()) return true;
    if (found.isDefault()) return told.inherits("text/plain");
    return found.inherits(told.name()) || told.inherits(found.name());
}

Task<> DocumentFiles::fetch(CachedTourRef cached) {
    return downloads.run(cached->key.text(), [this, cached] { return fetchMissing(cached); });
}

// All at once: a silent server holds up nobody else's file.
Task<> DocumentFiles::fetchMissing(CachedTourRef cached) {
    const TourRef tour = co_await store.read(cached);
    if (!tour) co_return;
    const QString folder = store.folderOf(cached->key) + "/contracts/";
    QList<Task<>> fetching;
    for (const auto &document : tour->documents) {
        const QString path = document->uploadedFilePath.value_or(QString()),
                      address = document->fileUrl.value_or(QString());
        const bool isOfTour = path.startsWith(folder) && safePathPart(path.mid(folder.size()));
        if (address.startsWith("http") && isOfTour && !QFileInfo::exists(path))
            fetching << fetchFile(cached, QUrl(address), path);
    }
    for (const auto &task : fetching) co_await task;
}

Task<> DocumentFiles::fetchFile(CachedTourRef cached, QUrl address, QString path) {
    const QString url = address.toString(), name = QFileInfo(path).fileName();
    debugPrint("[RESTORE] Downloading file: " + url + " -> " + path);
    try {
        const HttpAnswer answer = co_await needs.http->send(
            {.url = address,
             .headers = {{"Accept-Encoding", "identity"}}, // of a packed one Qt takes half for all
             .waitsOffline = false,
             .longest = std::chrono::hours(1)});
        const auto isRight = [name, content = answer.body] { return isOfTypeInName(name, content); };
        if (!co_await onWorker(isRight)) throw ApiException("The server gave another kind of file");
        co_await store.inTurn(cached, [this, cached, path, answer] { return keep(cached, path, answer.body); });
        debugPrint("[RESTORE] Download success: " + name);
    } catch (const HttpFailure &failure) {
        const QString why = failure.status() ? QString::number(failure.status()) : failure.message();
        debugPrint(QStringLiteral("[RESTORE] Download failed (%1): %2").arg(url, why));
    } catch (const std::runtime_error &error) {
        debugPrint(QStringLiteral("[RESTORE] Download error: ") + QString::fromUtf8(error.what()));
    }
}

Task<> DocumentFiles::keep(CachedTourRef cached, QString path, QByteArray content) {
    if (!co_await store.read(cached)) co_return; // the tour is gone
    co_await onWorker([path, content] { writeFileAtomically(path, content); });
}
