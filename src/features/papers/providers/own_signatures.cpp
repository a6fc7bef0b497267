#include "features/papers/providers/own_signatures.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/providers/pdf_service_provider.h"
#include "core/services/guest_api.h"
#include "core/utils/read_only_utils.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/guests/domain/guest.h"
#include "features/papers/domain/tour_papers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/settings/providers/signature_provider.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"

#include <QFileInfo>

namespace {

Task<> store(Scope &scope, SignedContracts contracts) {
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    return settings.kept(settings.setSignedContracts(std::move(contracts)));
}

Task<QString> stored(Scope &scope, SignedContracts contracts) { // why it isn't, else nothing
    try {
        co_await store(scope, std::move(contracts));
        co_return QString();
    } catch (const std::exception &failure) {
        co_return "What you have signed could not be saved: " + QString::fromUtf8(failure.what());
    }
}

bool isOwner(const std::optional<AppUser> &user, const Tour &tour) {
    return user && !isGuestForTour(user, tour.id) && tour.ownerId.value_or(user->id) == user->id;
}

} // namespace

SignedContracts ownSignatures(Scope &scope) { return scope.read(settingsProvider).value().signedContracts; }

Task<TourOutcome> sign(Scope &scope, QString tourId, Shared<SavedDocument> contract, TourNotifier::Change change) {
    const auto tour = TourNotifier::keep(scope, tourId); // another one may be open by then
    const bool isHis = signatoryOf(*contract, tourId, ownSignatures(scope)) == Signatory::User; // and keeps its date
    if (!isHis) {
        const DateTime now = scope.read(clockProvider)->now();
        const QString problem = co_await stored(scope, withSigned(ownSignatures(scope), *contract, tourId, now));
        if (!problem.isEmpty()) co_return TourOutcome{{}, problem};
    }
    const auto isAsRead = std::make_shared<bool>();
    TourOutcome outcome = co_await tour->change([contract, change, isAsRead](Tour latest) {
        const auto found = paperIn(latest.documents, keyOf(*contract));
        *isAsRead = found && found->content == contract->content && found->documentName == contract->documentName;
        return *isAsRead ? change(std::move(latest)) : latest;
    });
    if (outcome && !*isAsRead) outcome = {{}, changedMeanwhile};
    if (!outcome && !isHis) co_await stored(scope, withoutSigned(ownSignatures(scope), *contract, tourId));
    co_return outcome;
}

Task<TourOutcome> takeOffSignature(Scope &scope, QString tourId, Shared<SavedDocument> contract,
                                   TourNotifier::Change change) {
    const auto tour = TourNotifier::keep(scope, tourId);
    if (hasEverSigned(*contract, tourId, ownSignatures(scope))) {
        const QString problem = co_await stored(scope, withoutSigned(ownSignatures(scope), *contract, tourId));
        if (!problem.isEmpty()) co_return TourOutcome{{}, problem};
    }
    co_return co_await tour->change(change);
}

Task<QString> signatureProblem(Scope &scope) {
    const QString picture = scope.read(signatureProvider);
    if (picture.isEmpty() || (!isPictureAddress(picture) && !QFileInfo::exists(picture)))
        co_return QString("You haven't added a digital signature yet.");
    const bool isReadable = co_await scope.read(pdfServiceProvider)->isSignatureReadable(picture);
    co_return isReadable ? QString() : QString("The picture of your signature can't be read.");
}

EarlierSignatures::EarlierSignatures(Ref &ref, QString tour) : Notifier(ref, false), tourId(std::move(tour)) {
    ref.watch(lastSyncTimestampProvider);
    ref.watch(signedInUserIdProvider);
    endsWhenReplaced();
}

void EarlierSignatures::started() { (void)decide(); }

Task<> EarlierSignatures::decide() {
    const auto tour = co_await scope.read(tourRepositoryProvider)
                          ->ensureTourDetailsLoaded(scope.read(signedInUserIdProvider), tourId);
    if (!tour || tour->isSummary || !isOwner(scope.read(signedInUserProvider), *tour)) co_return;
    const bool areSome = std::ranges::any_of(tour->documents, [](const auto &each) { return each->isSigned; });
    if (!isDecided(tourId, ownSignatures(scope))) {
        const bool areOwn = !areSome || !co_await isShared();
        co_await store(scope, withDecided(ownSignatures(scope), *tour, areOwn));
    }
    setState(true);
}

// With the settings as they are now: another computer may have decided.
Task<bool> EarlierSignatures::isShared() {
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    const Instant asked = scope.read(clockProvider)->instant();
    co_await settings.restoreSettingsFromCloud();
    if (!settings.isInStep(asked)) throw std::runtime_error("The web service hasn't sent the settings");
    const auto guests = co_await scope.read(apiProvider<GuestApi>)->getGuests();
    co_return std::ranges::any_of(guests, [this](const Guest &guest) { return guest.assignedTours.contains(tourId); });
}
