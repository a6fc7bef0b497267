#pragma once
// The guests of an account, and what they may see and do.
#include "core/services/api_service.h"

struct Guest;

class GuestApi : public QObject {
public:
    explicit GuestApi(std::shared_ptr<ApiService> api) : api(std::move(api)) {}

    Task<QList<Guest>> getGuests();
    Task<JsonObject> addGuest(QString email, QString name); // the new guest's id, and the password it is shown once
    Task<> sendInvitationEmail(qint64 guestId);
    Task<> updateGuestPermissions(Guest guest); // as they stand in the record
    Task<> revokeGuest(qint64 guestId);
    Task<> assignTourToGuest(QString tourId, qint64 guestId);
    Task<> unassignTourFromGuest(QString tourId, qint64 guestId);

private:
    const std::shared_ptr<ApiService> api;
};
