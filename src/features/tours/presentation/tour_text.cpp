#include "features/tours/presentation/tour_text.h"

#include "features/shared/widgets/toasts.h"

namespace {

constexpr auto quietTime = std::chrono::milliseconds(500);

// Also when the control is gone.
Task<> tellUnlessStored(Task<TourOutcome> storing) {
    const TourOutcome outcome = co_await storing;
    if (!outcome) ToastHelper::showErrorToast(nullptr, outcome.problem);
}

} // namespace

TourText noteText(const QString &title) {
    return {
        .read = [title](const Tour &tour) -> QString {
            const auto note = noteTitled(tour.notes, title);
            return note ? note->content : QString();
        },
        .write = [title, made = TourNote{.title = title}](
                     Tour tour, const QString &text) { return withNoteContent(std::move(tour), made, text); },
    };
}

TourTextKeeper::TourTextKeeper(Scope &scope, const QString &tourId, TourText text,
                               std::function<void(const QString &)> show, QObject *parent)
    : QObject(parent),
      clock(scope.read(clockProvider)),
      tour(std::static_pointer_cast<TourNotifier>(scope.notifier(tourProvider(tourId)).shared_from_this())),
      text(std::move(text)) {
    scope.watch(tourProvider(tourId), this, [this, show = std::move(show)](const AsyncValue<Shared<Tour>> &tour) {
        if (!tour.hasValue() || unstored) return;
        const QString stored = this->text.read(**tour.data);
        if (shown == stored) return;
        shown = stored;
        show(stored);
    });
}

TourTextKeeper::~TourTextKeeper() { store(); }

void TourTextKeeper::typed(const QString &text) {
    unstored = text;
    (void)storeAfterPause(++edits);
}

Task<> TourTextKeeper::storeAfterPause(int edit) {
    co_await clock->delay(quietTime);
    if (edit == edits) store();
}

void TourTextKeeper::store() {
    if (!unstored) return;
    shown = std::exchange(unstored, {});
    const auto write = [text = text, typed = *shown](Tour tour) { return text.write(std::move(tour), typed); };
    const Task<TourOutcome> storing = tour->change(write);
    (void)tellUnlessStored(storing);
    (void)keepUnlessStored(storing, *shown, edits);
}

// What the disk refuses stays in the control, and is tried again on leaving.
Task<> TourTextKeeper::keepUnlessStored(Task<TourOutcome> storing, QString typed, int edit) {
    if (!co_await storing && edit == edits) unstored = typed;
}

TourTextField::TourTextField(Scope &scope, const QString &tourId, TourText text, TextFieldSpec spec, QWidget *parent)
    : TextField(std::move(spec), parent),
      keeper(new TourTextKeeper(
          scope, tourId, std::move(text), [this](const QString &stored) { setText(stored); }, this)) {
    connect(this, &TextField::textEdited, keeper, &TourTextKeeper::typed);
    connect(this, &TextField::editingFinished, keeper, &TourTextKeeper::store);
}
