#pragma once
// A large value that nobody changes any more. To free it takes about as long as to make it, so a worker does both.
#include "core/async/on_worker.h"

#include <QCoreApplication>

template<class T> class FreedOnWorker {
public:
    FreedOnWorker() = default; // none
    FreedOnWorker(T value) : value(new const T(std::move(value)), &letGo) {}

    explicit operator bool() const { return value != nullptr; }
    const T &operator*() const { return *value; }
    const T *operator->() const { return value.get(); }

private:
    static void letGo(const T *old) {
        if (!QCoreApplication::instance()) return delete old; // the program ends, and the workers have gone
        runOnPool([old] { delete old; });
    }
    std::shared_ptr<const T> value;
};
