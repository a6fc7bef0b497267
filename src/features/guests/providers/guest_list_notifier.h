#pragma once
// The guest accounts of the signed-in user, as the web service has them.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/guests/domain/guest.h"

class GuestListNotifier : public Notifier<AsyncValue<QList<Guest>>> {
public:
    explicit GuestListNotifier(Ref &ref);
    void started() override;

    // A load that fails keeps the list that is shown.
    Task<> loadGuests();

    // These fail, and leave the list as it is, when the web service refuses or can't be reached.
    Task<> revokeGuest(qint64 guestId);
    Task<> updateGuestPermissions(Guest guest);
    Task<> assignTour(qint64 guestId, QString tourId);
    Task<> unassignTour(qint64 guestId, QString tourId);

    void addGuestLocally(const Guest &guest); // who was just invited
};

inline constexpr NotifierProvider<GuestListNotifier> guestListProvider;
