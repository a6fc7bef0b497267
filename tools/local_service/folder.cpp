#include "local_service/folder.h"

#include "core/platform/atomic_file.h"

#include <QDir>
#include <QFile>

namespace local_service {

namespace {

std::optional<Json> readJson(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return {};
    return Json::parse(QByteArrayView(file.readAll()));
}

QStringList texts(const Json &json) {
    QStringList all;
    for (const auto &text : json.list()) all << text.toString();
    return all;
}

Json describe(const Account &account) {
    return JsonObject{{"id", account.id},
                      {"email", account.email},
                      {"displayName", account.displayName},
                      {"password", account.password},
                      {"roles", account.roles},
                      {"settings", account.settings}};
}

Account accountFrom(const Json &json) {
    return {.id = json[u"id"].toInteger(),
            .email = json[u"email"].toString(),
            .displayName = json[u"displayName"].toString(),
            .password = json[u"password"].toString(),
            .roles = texts(json[u"roles"]),
            .settings = json[u"settings"].map()};
}

Json describe(const GuestAccess &access) {
    return JsonObject{{"owner", access.owner},           {"guest", access.guest},
                      {"tours", access.tours},           {"rights", access.rights},
                      {"tourRights", access.tourRights}, {"invitedAt", access.invitedAt},
                      {"acceptedAt", access.acceptedAt}};
}

GuestAccess accessFrom(const Json &json) {
    return {.owner = json[u"owner"].toInteger(),
            .guest = json[u"guest"].toInteger(),
            .tours = texts(json[u"tours"]),
            .rights = json[u"rights"].map(),
            .tourRights = json[u"tourRights"].map(),
            .invitedAt = json[u"invitedAt"].toString(),
            .acceptedAt = json[u"acceptedAt"].toString()};
}

QString base64(const QByteArray &bytes) { return QString::fromLatin1(bytes.toBase64()); }
QByteArray bytes(const Json &text) { return QByteArray::fromBase64(text.toString().toLatin1()); }

Json describe(const Mail &mail) {
    Json::List attachments;
    for (const auto &file : mail.attachments)
        attachments << JsonObject{{"name", file.name}, {"type", file.type}, {"content", base64(file.content)}};
    return JsonObject{{"id", mail.id},
                      {"thread", mail.thread},
                      {"from", mail.from},
                      {"to", mail.to},
                      {"subject", mail.subject},
                      {"sentAt", mail.sentAt},
                      {"html", QString::fromUtf8(mail.html)},
                      {"plain", QString::fromUtf8(mail.plain)},
                      {"attachments", attachments},
                      {"raw", base64(mail.raw)},
                      {"answered", mail.answered},
                      {"automatic", mail.isAutomatic},
                      {"returned", base64(mail.returned)}};
}

Mail mailFrom(const Json &json) {
    QList<Attachment> attachments;
    for (const auto &file : json[u"attachments"].list())
        attachments << Attachment{file[u"name"].toString(), file[u"type"].toString(), bytes(file[u"content"])};
    return {.id = json[u"id"].toString(),
            .thread = json[u"thread"].toString(),
            .from = json[u"from"].toString(),
            .to = json[u"to"].toString(),
            .subject = json[u"subject"].toString(),
            .sentAt = json[u"sentAt"].toInteger(),
            .html = json[u"html"].toString().toUtf8(),
            .plain = json[u"plain"].toString().toUtf8(),
            .attachments = attachments,
            .raw = bytes(json[u"raw"]),
            .answered = json[u"answered"].toString(),
            .isAutomatic = json[u"automatic"].toBool(),
            .returned = bytes(json[u"returned"])};
}

template<class List> Json describeAll(const List &list) {
    Json::List all;
    for (const auto &one : list) all << describe(one);
    return all;
}

} // namespace

bool Folder::read(State &state) {
    const auto rest = readJson(path + "/service.json");
    if (!rest) return false;
    for (const auto &account : (*rest)[u"accounts"].list()) state.accounts << accountFrom(account);
    for (const auto &access : (*rest)[u"guests"].list()) state.guests << accessFrom(access);
    for (const auto &mail : (*rest)[u"mails"].list()) state.mails << mailFrom(mail);
    for (const auto &mail : (*rest)[u"answersToCome"].list()) state.answersToCome << mailFrom(mail);
    for (const auto &[id, venue] : (*rest)[u"venueCache"].map()) state.venueCache.insert(id, venue.map());
    for (const auto &[name, image] : (*rest)[u"images"].map()) state.images.insert(name, bytes(image));
    state.tokens.read((*rest)[u"tokens"]);
    for (const auto &tour : (*rest)[u"tours"].list()) {
        const QString id = tour[u"id"].toString();
        if (const auto document = readJson(path + "/tours/" + id + ".json"))
            state.tours << StoredTour{id, tour[u"owner"].toInteger(), document->map()};
    }
    return true;
}

void Folder::write(const State &state) {
    writeTours(state);
    Json::List tours;
    for (const auto &tour : state.tours) tours << JsonObject{{"id", tour.id}, {"owner", tour.owner}};
    JsonObject venues, images;
    for (auto i = state.venueCache.begin(); i != state.venueCache.end(); ++i) venues.set(i.key(), i.value());
    for (auto i = state.images.begin(); i != state.images.end(); ++i) images.set(i.key(), base64(i.value()));
    const Json rest = JsonObject{{"accounts", describeAll(state.accounts)},
                                 {"guests", describeAll(state.guests)},
                                 {"tours", tours},
                                 {"mails", describeAll(state.mails)},
                                 {"answersToCome", describeAll(state.answersToCome)},
                                 {"venueCache", venues},
                                 {"images", images},
                                 {"tokens", state.tokens.toJson()}};
    const QByteArray content = rest.toUtf8();
    if (content == writtenRest) return;
    writeFileAtomically(path + "/service.json", content);
    writtenRest = content;
}

void Folder::writeTours(const State &state) {
    QMap<QString, JsonObject> present;
    for (const auto &tour : state.tours) {
        present.insert(tour.id, tour.document);
        const auto written = writtenTours.constFind(tour.id);
        if (written == writtenTours.cend() || !(*written == tour.document))
            writeFileAtomically(path + "/tours/" + tour.id + ".json", Json(tour.document).toUtf8());
    }
    for (const auto &id : writtenTours.keys())
        if (!present.contains(id)) QFile::remove(path + "/tours/" + id + ".json");
    writtenTours = present;
}

} // namespace local_service
