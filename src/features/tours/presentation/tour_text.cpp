#include "features/tours/presentation/tour_text.h"

#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour_note.h"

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
    : QObject(parent), typing(scope, tourId, [this] { store(); }), text(std::move(text)) {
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
    typing.typed();
}

void TourTextKeeper::store() {
    if (!unstored) return;
    shown = std::exchange(unstored, {});
    const auto write = [text = text, typed = *shown](Tour tour) { return text.write(std::move(tour), typed); };
    (void)keepUnlessStored(typing.put(write), *shown);
}

// What the disk refuses stays in the control, and is tried again on leaving.
Task<> TourTextKeeper::keepUnlessStored(Task<bool> storing, QString typed) {
    const bool isStored = co_await storing;
    if (!isStored && !unstored && shown == typed) unstored = typed;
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
