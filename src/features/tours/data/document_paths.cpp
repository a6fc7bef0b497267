#include "features/tours/data/document_paths.h"

#include "core/values/fields.h"
#include "core/values/ids.h"
#include "features/tours/domain/saved_document.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

QString lastPart(const QString &path) { return path.mid(path.lastIndexOf(QRegularExpression("[/\\\\]")) + 1); }

// As on the machine that attached the file, else as in its address.
QString fileNameIn(const Json &document) {
    const QString name = lastPart(document[u"uploadedFilePath"].toString());
    return name.isEmpty() ? QUrl(document[u"fileUrl"].toString()).fileName() : name;
}

QString pathOf(const SavedDocument &document) { return document.uploadedFilePath.value_or(QString()); }

// Whether the file that is known here is still the document's. Elsewhere another one may have taken its place.
bool hasFileOf(const SavedDocument &known, const SavedDocument &document, const QString &name) {
    const QString before = known.fileUrl.value_or(QString()), now = document.fileUrl.value_or(QString());
    if (pathOf(known).isEmpty()) return false;
    return now.isEmpty() || now == before || (before.isEmpty() && lastPart(pathOf(known)) == name);
}

// "rider.pdf", "rider (2).pdf" ...: a file that is here already counts as fetched.
QString freePath(const QString &folder, const QString &name, const QSet<QString> &taken) {
    const auto dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.size();
    QString path = folder + "/" + name;
    for (int number = 2; taken.contains(path); ++number)
        path = QStringLiteral("%1/%2 (%3)%4").arg(folder, name.first(dot)).arg(number).arg(name.sliced(dot));
    return path;
}

} // namespace

Tour withFilesIn(const QString &folder, const Tour &before, Tour tour, const JsonObject &answer) {
    QHash<qint64, QString> names;
    for (const auto &member : as::list(answer[u"documents"]).value_or(Json::List()))
        names.insert(member[u"id"].toInteger(), fileNameIn(member));
    QHash<qint64, SavedDocument> known;
    QSet<QString> taken;
    for (const auto &document : before.documents) {
        known.insert(document->id, *document);
        taken.insert(pathOf(*document));
    }
    for (auto &document : tour.documents) {
        const QString name = names.value(document->id);
        const SavedDocument mine = known.value(document->id);
        QString path = pathOf(mine);
        if (!hasFileOf(mine, *document, name) && safePathPart(name)) path = freePath(folder, name, taken);
        taken.insert(path);
        if (path == pathOf(*document)) continue;
        SavedDocument local = *document;
        local.uploadedFilePath = path;
        document = shared(std::move(local));
    }
    return tour;
}
