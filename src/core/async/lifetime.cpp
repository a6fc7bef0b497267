#include "core/async/lifetime.h"

#include <QHash>

namespace {

using Lifetimes = QHash<const QObject *, std::shared_ptr<Lifetime>>;

Lifetimes &lifetimes() {
    static auto &all = *new Lifetimes; // outlives every static object that has coroutines
    return all;
}

} // namespace

void Wait::join(WaitList &list) {
    list.push_back(this);
    lists.push_back(&list);
}

void Wait::leaveLists() {
    for (auto *list : lists) std::erase(*list, this);
    lists.clear();
}

void Wait::resume() {
    leaveLists();
    suspended.resume();
}

void Wait::end() {
    leaveLists();
    suspended.destroy();
}

std::shared_ptr<Lifetime> Lifetime::of(const QObject *owner) {
    auto &lifetime = lifetimes()[owner];
    if (lifetime) return lifetime;
    lifetime = std::make_shared<Lifetime>();
    QObject::connect(owner, &QObject::destroyed, [](const QObject *gone) {
        if (const auto last = lifetimes().take(gone)) last->end();
    });
    return lifetime;
}

bool Lifetime::hasWork(const QObject *owner) {
    const auto lifetime = lifetimes().value(owner);
    return lifetime && lifetime->running > 0;
}

void Lifetime::end() {
    over = true;
    whenIdle = {};
    while (!waits.empty()) waits.back()->end();
}

void Belonging::begin(const QObject *owner) {
    lifetime = Lifetime::of(owner);
    ++lifetime->running;
}

Belonging::~Belonging() {
    if (lifetime && --lifetime->running == 0 && lifetime->whenIdle) lifetime->whenIdle();
}

void Belonging::join(Wait &wait) const {
    if (lifetime) wait.join(lifetime->waits);
}
