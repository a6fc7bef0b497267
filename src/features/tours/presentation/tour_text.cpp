#include "features/tours/presentation/tour_text.h"

#include "features/tours/domain/text_join.h"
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
    : QObject(parent), typing(scope, tourId, [this] { store(); }), text(std::move(text)), show(std::move(show)) {
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
        if (tour.hasValue()) take(this->text.read(**tour.data));
    });
}

TourTextKeeper::TourTextKeeper(Scope &scope, const QString &tourId, TourText text, TextController &controller)
    : TourTextKeeper(
          scope, tourId, std::move(text), [&controller](const QString &stored) { controller.setText(stored); },
          &controller) {
    connect(&controller, &TextController::textChanged, this, &TourTextKeeper::typed);
}

TourTextKeeper::~TourTextKeeper() { store(); }

void TourTextKeeper::take(const QString &stored) {
    if (shown == stored || (unstored && !text.hasLines)) return;
    if (unstored) unstored = joinedTyping(shown.value_or(QString()), *unstored, stored);
    shown = stored;
    show(unstored.value_or(stored));
}

void TourTextKeeper::typed(const QString &text) {
    if (!unstored && text == shown) return; // it was only put there
    unstored = text;
    typing.typed();
}

void TourTextKeeper::store() {
    if (!unstored) return;
    const auto before = std::exchange(shown, std::exchange(unstored, {}));
    const auto last = written;
    const auto now = std::make_shared<Written>();
    const auto write = [text = text, found = before.value_or(QString()), typed = *shown, last, now](Tour tour) {
        const QString stored = text.read(tour);
        now->text = text.hasLines ? joinedTyping(found, typed, stored) : typed;
        now->without = last ? joinedTyping(last->text, last->without, stored) : stored;
        return text.write(std::move(tour), now->text);
    };
    written = now;
    (void)keepUnlessStored(typing.put(write), *shown, before);
}

void TourTextKeeper::takeBack() {
    typing.forget();
    unstored.reset();
    shown.reset(); // what the disk still refuses of it doesn't come back
    if (!written) return;
    (void)typing.put([text = text, last = std::exchange(written, {})](Tour tour) {
        const QString without = joinedTyping(last->text, last->without, text.read(tour));
        return text.write(std::move(tour), without);
    });
}

// What the disk refuses stays in the control, and is tried again on leaving.
Task<> TourTextKeeper::keepUnlessStored(Task<bool> storing, QString typed, std::optional<QString> before) {
    const bool isStored = co_await storing;
    if (isStored || shown != typed) co_return;
    shown = before;
    if (!unstored) unstored = typed;
}

TourTextField::TourTextField(Scope &scope, const QString &tourId, TourText text, TextFieldSpec spec, QWidget *parent)
    : TextField(spec, parent),
      keeper(new TourTextKeeper(
          scope, tourId, {std::move(text.read), std::move(text.write), spec.lines > 1},
          [this](const QString &stored) {
              setText(stored);
              setReadOnly(false);
          },
          this)) {
    setReadOnly(!keeper->knowsStored());
    connect(this, &TextField::textEdited, keeper, &TourTextKeeper::typed);
    connect(this, &TextField::editingFinished, keeper, &TourTextKeeper::store);
}
