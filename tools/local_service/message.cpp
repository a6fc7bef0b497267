#include "local_service/message.h"

#include <QUrl>
#include <QUrlQuery>

namespace local_service {

namespace {

QUrlQuery queryOf(const Request &request) {
    const auto start = request.target.indexOf('?');
    if (start < 0) return {};
    // The web service reads queries like forms: a plus sign is a blank.
    return QUrlQuery(QString::fromLatin1(request.target.mid(start + 1).replace('+', "%20")));
}

} // namespace

QByteArray Request::header(const QByteArray &name) const {
    for (const auto &[key, value] : headers)
        if (key.compare(name, Qt::CaseInsensitive) == 0) return value;
    return {};
}

QString Request::address() const { return "http://" + QString::fromLatin1(header("Host") + target); }

QString Request::query(const QString &key) const { return queryOf(*this).queryItemValue(key, QUrl::FullyDecoded); }

Reply refusal(int status, const QString &code, const QString &message) {
    return {JsonObject{{"code", code}, {"message", message}, {"data", JsonObject{{"status", status}}}}, status};
}

Reply notFound(const QString &thing) { return refusal(404, thing + "_not_found", "There is no such " + thing + "."); }
Reply forbidden() { return refusal(403, "rest_forbidden", "Sorry, you are not allowed to do that."); }

} // namespace local_service
