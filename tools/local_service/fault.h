#pragma once
// What goes wrong with the answers of a route: fail("POST tours", {.status = 503, .times = 2}).
#include "core/values/json.h"

#include <chrono>

namespace local_service {

struct Fault {
    enum Delivery { Whole, Half, Reset };

    int status = 0; // answers this, with `body`, and does nothing of what it was asked
    Json body;
    bool noJson = false;       // the answer is an HTML page
    Delivery delivery = Whole; // how much arrives before the connection breaks
    std::chrono::milliseconds delay{0};
    bool held = false;        // answers at the next release()
    bool late = false;        // and only then does what it was asked
    bool takesEffect = false; // does what it was asked, and only then fails
    int times = -1;           // how many requests meet it, -1: all

    static Fault fromJson(const Json &json); // the same words: {"status": 503, "delivery": "half", "delay": 200}
};

} // namespace local_service
