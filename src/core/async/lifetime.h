#pragma once
// How a coroutine ends with the object whose member it is. Task uses this; other code hardly needs it.
#include <QObject>

#include <coroutine>
#include <functional>
#include <memory>
#include <vector>

class Wait;
using WaitList = std::vector<Wait *>;

// The place where a coroutine is suspended. Whoever wakes or ends the coroutine takes it off all lists first.
class Wait {
public:
    Wait() = default;
    Wait(const Wait &) = delete;
    Wait &operator=(const Wait &) = delete;
    ~Wait() { leaveLists(); }

    void suspend(std::coroutine_handle<> coroutine) { suspended = coroutine; }
    void join(WaitList &list);
    void resume();
    void end();

private:
    void leaveLists();
    std::coroutine_handle<> suspended;
    std::vector<WaitList *> lists;
};

// What is known of a QObject's coroutines. They end by themselves when the object is destroyed.
class Lifetime {
public:
    static std::shared_ptr<Lifetime> of(const QObject *owner);
    static bool hasWork(const QObject *owner);

    void end(); // every coroutine ends where it waits, or at its next wait
    bool isOver() const { return over; }

    WaitList waits;
    int running = 0;
    std::function<void()> whenIdle; // called when the last running coroutine is done

private:
    bool over = false;
};

// Held by a running coroutine: the object it belongs to, kept alive where that object is shared.
class Belonging {
public:
    Belonging() = default;
    template<class Owner> explicit Belonging(const Owner &owner) {
        if constexpr (requires { owner.weak_from_this(); }) alive = owner.weak_from_this().lock();
        if constexpr (std::derived_from<Owner, QObject>) begin(&owner);
    }
    Belonging(const Belonging &) = delete;
    Belonging &operator=(const Belonging &) = delete;
    ~Belonging();

    bool isOver() const { return lifetime && lifetime->isOver(); }
    void join(Wait &wait) const;

private:
    void begin(const QObject *owner);
    std::shared_ptr<const void> alive;
    std::shared_ptr<Lifetime> lifetime;
};
