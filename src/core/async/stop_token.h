#pragma once
// Long work takes a std::stop_token and looks at it after each wait. Each run has a std::stop_source of its own, so
// that stopping one can neither stop another nor be undone by it:
//
//     run.request_stop();                               // the run before, if there was one
//     run = std::stop_source();
//     (void)collectVenues(run.get_token());
//
// Inside the work, with a pause between two pages: if (!co_await pause(clock, 600ms, stop)) co_return;
#include "core/async/clock.h"

#include <stop_token>

// True when the work is done, false as soon as the run is stopped: the work then goes on without it.
Task<bool> unlessStopped(Task<> work, std::stop_token stop);

// True when the time has passed, false as soon as the run is stopped.
Task<bool> pause(std::shared_ptr<Clock> clock, std::chrono::milliseconds time, std::stop_token stop);
