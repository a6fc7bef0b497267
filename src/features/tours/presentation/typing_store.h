#pragma once
// Stores what is typed into a control, for the user who typed it, also when the control is gone. TourTextKeeper does the
// rest for a single text.
#include "core/async/typing_pause.h"
#include "features/tours/providers/tour_notifier.h"

class TypingStore : public QObject {
public:
    // store: called when the user pauses; it hands over what the control holds with put().
    TypingStore(Scope &scope, const QString &tourId, std::function<void()> store);

    void typed();
    void forget(); // what was typed is not wanted any more

    // False when the disk refuses it. The control holds it on then, and tries again on leaving; the user can, too, until
    // something newer was typed.
    Task<bool> put(TourNotifier::Change write);

private:
    const std::shared_ptr<TourNotifier> tour; // of the user who types, also when he signs out meanwhile
    TypingPause pause;
    const std::shared_ptr<int> edits = std::make_shared<int>(0); // the latest one counts, also when the control is gone
};
