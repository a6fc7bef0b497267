#include "features/tours/presentation/tour_text.h"

#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour_note.h"

namespace {

// Also when the control is gone. What the disk refuses can be tried again until something newer was typed.
Task<bool> storeOrTell(std::shared_ptr<TourNotifier> tour, TourNotifier::Change write, std::shared_ptr<int> edits) {
    const int edit = *edits;
    const TourOutcome outcome = co_await tour->change(write);
    if (outcome || edit != *edits) co_return bool(outcome);
    const auto tryAgain = [tour, write, edits, edit] {
        if (edit == *edits) (void)storeOrTell(tour, write, edits);
    };
    showSnackBar(
        {.text = outcome.problem, .background = &AppTheme::error, .action = "Try Again", .onAction = tryAgain});
    co_return false;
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
      tour(TourNotifier::keep(scope, tourId)),
      text(std::move(text)) {
    scope.watch(tourProvider(tourId), this, [this, show = std::move(show)](const AsyncValue<Shared<Tour>> &tour) {
        if (!tour.hasValue() || unstored) return;
        const QString stored = this->text.read(**tour.data);
        if (shown == stored) return;
        shown = stored;
        show(stored);
    });
}

TourTextKeeper::TourTextKeeper(Scope &scope, const QString &tourId, TourText text, TextController &controller)
    : TourTextKeeper(
          scope, tourId, std::move(text), [&controller](const QString &stored) { controller.setText(stored); },
          &controller) {
    connect(&controller, &TextController::textChanged, this, &TourTextKeeper::typed);
}

TourTextKeeper::~TourTextKeeper() { store(); }

void TourTextKeeper::typed(const QString &text) {
    if (!unstored && text == shown) return; // it was only put there
    unstored = text;
    (void)storeAfterPause(++*edits);
}

Task<> TourTextKeeper::storeAfterPause(int edit) {
    co_await clock->delay(typingPause);
    if (edit == *edits) store();
}

void TourTextKeeper::store() {
    if (!unstored) return;
    shown = std::exchange(unstored, {});
    const auto write = [text = text, typed = *shown](Tour tour) { return text.write(std::move(tour), typed); };
    (void)keepUnlessStored(storeOrTell(tour, write, edits), *shown, *edits);
}

// What the disk refuses stays in the control, and is tried again on leaving.
Task<> TourTextKeeper::keepUnlessStored(Task<bool> storing, QString typed, int edit) {
    if (!co_await storing && edit == *edits) unstored = typed;
}

TourTextField::TourTextField(Scope &scope, const QString &tourId, TourText text, TextFieldSpec spec, QWidget *parent)
    : TextField(std::move(spec), parent),
      keeper(new TourTextKeeper(
          scope, tourId, std::move(text),
          [this](const QString &stored) {
              setText(stored);
              setReadOnly(false);
          },
          this)) {
    setReadOnly(!keeper->knowsStored());
    connect(this, &TextField::textEdited, keeper, &TourTextKeeper::typed);
    connect(this, &TextField::editingFinished, keeper, &TourTextKeeper::store);
}
