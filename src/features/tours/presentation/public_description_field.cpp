#include "features/tours/presentation/public_description_field.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/providers/plan_tab_notifier.h"

namespace {

constexpr auto quietTime = std::chrono::milliseconds(500);

// Also when the field is gone.
Task<> tellUnlessStored(Task<> storing) {
    try {
        co_await storing;
    } catch (const std::exception &error) {
        ToastHelper::showErrorToast(nullptr,
                                    "The public description could not be saved: " + QString::fromUtf8(error.what()));
    }
}

} // namespace

PublicDescriptionField::PublicDescriptionField(Scope &scope, const Tour &tour)
    : TextField({.label = "Public Description",
                 .hint = "Enter a public-facing description...",
                 .text = publicDescription(tour),
                 .lines = 3}),
      scope(scope),
      clock(scope.read(clockProvider)),
      userId(scope.read(signedInUserIdProvider)),
      tourId(tour.id) {
    connect(this, &TextField::textEdited, this, [this](const QString &text) {
        unstored = text;
        (void)storeAfterPause(++edits);
    });
    connect(this, &TextField::editingFinished, this, &PublicDescriptionField::store);
}

PublicDescriptionField::~PublicDescriptionField() { store(); }

Task<> PublicDescriptionField::storeAfterPause(int edit) {
    co_await clock->delay(quietTime);
    if (edit == edits) store();
}

void PublicDescriptionField::store() {
    if (!unstored) return;
    const QString text = *std::exchange(unstored, {});
    (void)tellUnlessStored(
        scope.notifier(planTabProvider(tourId)).updateTourNote(userId, publicDescriptionTitle, text));
}
