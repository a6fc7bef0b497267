#pragma once
#include "local_service/state.h"

#include <QDate>

namespace local_service {

// Who can sign in, and with what.
inline const QString samplePassword = "on-the-road";
inline const QString ownerEmail = "mara@lindqvist-touring.example";    // manages three acts, tours in all states
inline const QString secondOwnerEmail = "tomas@herrera-music.example"; // books for himself
inline const QString guestEmail = "jonas@weber-crew.example";          // tour manager of both, with limited rights

void addSampleAccounts(State &state, QDate today, const QString &address);

} // namespace local_service
