#pragma once
// Keeps in the user's settings under which contracts his signature stands, see own_signature.h.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/papers/domain/own_signature.h"
#include "features/tours/providers/tour_notifier.h"

SignedContracts ownSignatures(Scope &scope);

inline const QString changedMeanwhile =
    "This contract was changed elsewhere meanwhile. Please read it once more."; // a message

// The user signs a contract as he has read it, or takes his signature off. The change says so in the tour; it isn't made
// when this computer can't keep the rest, nor under another text.
Task<TourOutcome> sign(Scope &scope, QString tourId, Shared<SavedDocument> contract, TourNotifier::Change change);
Task<TourOutcome> takeOffSignature(Scope &scope, QString tourId, Shared<SavedDocument> contract,
                                   TourNotifier::Change change);

Task<QString> signatureProblem(Scope &scope); // why its picture can't be drawn, else nothing

// Decides about what was signed before the settings knew by whom: it is the user's when the tour is his alone. While the
// web service can't say so, it isn't; it is asked again after each synchronisation.
class EarlierSignatures : public Notifier<bool> { // whether it is decided
public:
    EarlierSignatures(Ref &ref, QString tourId);
    void started() override;

private:
    Task<> decide();
    Task<bool> isShared();
    const QString tourId;
};

inline constexpr NotifierFamily<EarlierSignatures> earlierSignaturesProvider{whileWatched}; // by tour id
