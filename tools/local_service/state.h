#pragma once
// Everything the service keeps. It knows nothing of requests and connections.
#include "local_service/tokens.h"

#include "core/values/json.h"

#include <QMap>
#include <QStringList>

#include <functional>

namespace local_service {

struct Account {
    qint64 id = 0;
    QString email, displayName;
    QString password; // in the clear: this service only ever runs on a developer's machine
    QStringList roles;
    JsonObject settings; // the settings document, artists included
};

struct GuestAccess { // what a main account allows a guest
    qint64 owner = 0, guest = 0;
    QStringList tours;
    JsonObject rights;             // "allow_..." and "is_read_only"
    JsonObject tourRights;         // the same by tour id, where a tour differs
    QString invitedAt, acceptedAt; // empty until the guest signs in
};

struct StoredTour {
    QString id;
    qint64 owner = 0;
    JsonObject document; // as it was uploaded
};

struct Attachment {
    QString name, type;
    QByteArray content;
};

struct Mail { // one message of the owner's mailbox
    QString id, thread, from, to, subject;
    qint64 sentAt = 0;      // milliseconds since the epoch
    QByteArray html, plain; // the same text; one without formats may be missing
    QList<Attachment> attachments;
    QByteArray raw;           // as the application sent it
    QString answered;         // the id of the message to which it refers
    bool isAutomatic = false; // "We are on holiday"
    QByteArray returned;      // the text that a mail server could not deliver
};

QString now(); // ISO-8601, UTC

class State {
public:
    QList<Account> accounts;
    QList<GuestAccess> guests;
    QList<StoredTour> tours;
    QMap<QString, JsonObject> venueCache; // what users taught the shared venue data, by venue id
    QMap<QString, QByteArray> images;     // the CDN's storage, by path
    QList<Mail> mails;
    bool venuesAnswer = false; // to the owner, after a while
    QList<Mail> answersToCome;
    QList<Mail> invitations;          // sent to guests
    QMap<QString, QString> mailCodes; // codes of mail sign-ins under way, with their challenges
    QMap<QString, Json> gigRows;      // what the research handed over, by artist
    Tokens tokens;

    // What happens to tours on their way, as other versions of the program and other servers would have it.
    using Passage = std::function<void(const QByteArray &authorization, JsonObject &tour)>;
    Passage uploading = [](auto &&...) {}, reading = uploading;

    Account *account(qint64 id);
    Account *accountNamed(const QString &email);
    Account &addAccount(Account account); // gives it an id when it has none
    void removeAccount(qint64 id);

    StoredTour *tour(const QString &id);
    StoredTour &addTour(qint64 owner, JsonObject document);
    GuestAccess *access(qint64 owner, qint64 guest);
    QList<GuestAccess> accessOf(qint64 guest) const; // one for each main account that the guest works for

    bool mayRead(qint64 account, const StoredTour &tour);
    bool mayChange(qint64 account, const StoredTour &tour);
    bool mayCreateTours(qint64 account, qint64 owner);

    // A venue answers the advance form of its show on the web site.
    bool submitAdvance(const QString &tourId, const QString &advanceToken, const JsonObject &answers);
};

} // namespace local_service
