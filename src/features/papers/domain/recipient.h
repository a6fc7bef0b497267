#pragma once
// Whom a contract or an invoice is for: somebody who is typed by hand, a saved venue of the tour, or one of its media
// outlets. Papers store the type and the id.
#include "core/utils/date_format.h"
#include "features/tours/domain/tour.h"

struct Recipient {
    QString type = "manual"; // or "venue" or "media"
    QString id = {};         // a venue's key, an outlet's name; nobody's is empty
    QString name = {};
    QString address = {};              // its town
    QString label = {};                // in lists
    QString firstName = {};            // of the contact; empty when it isn't known
    QString email = {};                // empty when none is usable
    QStringList formerEmails = {};     // of a venue's contact
    QList<DateTime> dates = {};        // of the shows there, or of the interviews, in the plan in use
    // Also empty when they aren't known; the contact is his whole name.
    QString contact = {}, phone = {}, street = {}, country = {};

    QString key() const; // "manual", "venue-id-7", "media-Radio Nord"
    bool isManual() const { return type == "manual"; }
    bool operator==(const Recipient &) const = default;
};
using Recipients = QList<Recipient>;

QString datesOf(const Recipient &recipient, const DateFormat &format); // "Mar 3, 2026 and Mar 4, 2026"

inline const QString manualEntry = "manual"; // the key of who is typed by hand

// "Manual Entry", the saved venues with a show in the plan in use, and the outlets with a media date in it.
Recipients offeredRecipients(const Tour &tour);

// As the tour knows it now; none when it is gone.
std::optional<Recipient> recipientWithKey(const Tour &tour, const QString &key);
std::optional<Recipient> recipientOf(const Tour &tour, const std::optional<QString> &clientType,
                                     const std::optional<QString> &clientId);

QHash<QString, QString> recipientEmails(const Tour &tour); // of all that have one, by their keys

// Manual entry and real recipients never mix: which can still be ticked beside those that are chosen.
bool mayChoose(const QString &key, const QStringList &chosen);
