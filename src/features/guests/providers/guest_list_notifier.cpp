#include "features/guests/providers/guest_list_notifier.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/services/guest_api.h"
#include "features/auth/providers/auth_state_notifier.h"

GuestListNotifier::GuestListNotifier(Ref &ref) : Notifier(ref, {}) {
    if (ref.watch(signedInUserIdProvider).isEmpty()) setState(State::loaded({}));
    endsWhenReplaced();
}

void GuestListNotifier::started() {
    if (state().isLoading()) (void)loadGuests();
}

Task<> GuestListNotifier::loadGuests() {
    const auto loading = during([](State &list, bool isOn) { list.loading = isOn; });
    try {
        setState(State::loaded(co_await scope.read(apiProvider<GuestApi>)->getGuests()));
    } catch (const std::exception &error) {
        debugPrint("[Guests] " + QString::fromUtf8(error.what()));
        change([&error](State &list) {
            if (!list.data) list.error = QString::fromUtf8(error.what());
        });
    }
}

Task<> GuestListNotifier::revokeGuest(qint64 guestId) {
    co_await scope.read(apiProvider<GuestApi>)->revokeGuest(guestId);
    co_await loadGuests();
}

Task<> GuestListNotifier::updateGuestPermissions(Guest guest) {
    co_await scope.read(apiProvider<GuestApi>)->updateGuestPermissions(guest);
    co_await loadGuests();
}

Task<> GuestListNotifier::assignTour(qint64 guestId, QString tourId) {
    co_await scope.read(apiProvider<GuestApi>)->assignTourToGuest(tourId, guestId);
    co_await loadGuests();
}

Task<> GuestListNotifier::unassignTour(qint64 guestId, QString tourId) {
    co_await scope.read(apiProvider<GuestApi>)->unassignTourFromGuest(tourId, guestId);
    co_await loadGuests();
}

void GuestListNotifier::addGuestLocally(const Guest &guest) {
    if (!state().data || state().loading) return;
    const auto isSame = [&guest](const Guest &other) { return other.id == guest.id; };
    if (std::none_of(state().data->begin(), state().data->end(), isSame))
        change([&guest](auto &list) { list.data->append(guest); });
}
