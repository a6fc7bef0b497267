#pragma once
#include "local_service/state.h"

#include <QDate>

namespace local_service {

// Who can sign in, and with what.
inline const QString samplePassword = "on-the-road";
inline const QString ownerEmail = "mara@lindqvist-touring.example";    // manages three acts
inline const QString secondOwnerEmail = "tomas@herrera-music.example"; // books for himself
inline const QString guestEmail = "jonas@weber-crew.example";          // tour manager with limited rights

void addSampleAccounts(State &state, QDate today);

} // namespace local_service
