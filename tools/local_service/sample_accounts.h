#pragma once
#include "local_service/state.h"

#include <QDate>

namespace local_service {

// Who can sign in, and with what.
inline const QString samplePassword = "on-the-road";
inline const QString ownerEmail = "mara@lindqvist-touring.example";
inline const QString secondOwnerEmail = "tomas@herrera-music.example";
inline const QString guestEmail = "jonas@weber-crew.example";
inline const QString newGuestEmail = "petra@nilsen-sound.example";

struct SampleAccount {
    QString email, what; // it is good for
};
inline const QList<SampleAccount> sampleAccounts{
    {ownerEmail, "a manager with three acts and tours in all states, e-mails and answers"},
    {secondOwnerEmail, "an artist who books for himself"},
    {guestEmail, "a guest of both: runs one tour on the road, only reads along in others"},
    {newGuestEmail, "a guest who signs in for the first time, to a tour that he may look at"},
};

void addSampleAccounts(State &state, QDate today, const QString &address);

} // namespace local_service
