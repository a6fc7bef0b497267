#pragma once
// Calls store when somebody who types pauses, and from time to time while he doesn't: a crash takes a few words at most.
#include "core/async/clock.h"

class TypingPause : public QObject {
public:
    TypingPause(std::shared_ptr<Clock> clock, std::function<void()> store);
    void typed();
    void forget(); // nothing is left to store

private:
    Task<> endAfterPause(int edit);
    Task<> endAnyway();
    void end();

    const std::shared_ptr<Clock> clock;
    const std::function<void()> store;
    int edits = 0;
    bool isOpen = false; // something was typed since the last end
};
