#include "features/tours/presentation/typing_store.h"

#include "features/shared/widgets/toasts.h"

namespace {

Task<bool> storeOrTell(std::shared_ptr<TourNotifier> tour, TourNotifier::Change write, std::shared_ptr<int> edits) {
    const int edit = *edits;
    const TourOutcome outcome = co_await tour->change(write);
    if (outcome || edit != *edits) co_return bool(outcome);
    const auto tryAgain = [tour, write, edits, edit] {
        if (edit == *edits) (void)storeOrTell(tour, write, edits);
    };
    showSnackBar(
        {.text = outcome.problem, .background = &AppTheme::error, .action = "Try again", .onAction = tryAgain});
    co_return false;
}

} // namespace

TypingStore::TypingStore(Scope &scope, const QString &tourId, std::function<void()> store)
    : tour(TourNotifier::keep(scope, tourId)), pause(scope.read(clockProvider), std::move(store)) {}

void TypingStore::typed() {
    ++*edits;
    pause.typed();
}

void TypingStore::forget() {
    ++*edits;
    pause.forget();
}

Task<bool> TypingStore::put(TourNotifier::Change write) { return storeOrTell(tour, std::move(write), edits); }
