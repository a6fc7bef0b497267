#pragma once
// The answers of the routes, one source file per topic.
#include "local_service/routes.h"

namespace local_service {

QString now(); // ISO-8601, UTC

// account_handlers.cpp
Reply signIn(Call &call);
Reply renewToken(Call &call);
Reply ownProfile(Call &call);
Reply deleteOwnAccount(Call &call);
Reply userData(Call &call);

// tour_handlers.cpp
Reply storeTour(Call &call);
Reply readTour(Call &call);
Reply deleteTour(Call &call);
Reply checkTourName(Call &call);
Reply deleteSavedVenue(Call &call);
Reply storeGigRows(Call &call);

// settings_handlers.cpp
Reply readSettings(Call &call);
Reply storeSettings(Call &call);
Reply storeArtists(Call &call);
Reply deleteArtist(Call &call);

// guest_handlers.cpp
Reply listGuests(Call &call);
Reply readGuest(Call &call);
Reply inviteGuest(Call &call);
Reply sendInvitation(Call &call);
Reply storeGuestPermissions(Call &call);
Reply revokeGuest(Call &call);
Reply assignTour(Call &call);
Reply unassignTour(Call &call);

} // namespace local_service
