#pragma once
// The thread sanitizer doesn't know the locks of Qt's queues. Work that crosses threads through one of them tells it:
//     QMetaObject::invokeMethod(object, handedOver([text] { show(text); }), Qt::QueuedConnection);
// In other builds that does nothing.
#include <utility>

#if defined(__has_feature)
#if __has_feature(thread_sanitizer)
#define HAS_THREAD_SANITIZER
#endif
#endif

#ifdef HAS_THREAD_SANITIZER
extern "C" void __tsan_acquire(void *address);
extern "C" void __tsan_release(void *address);

template<class F> class HandedOver {
public:
    explicit HandedOver(F work) : work(std::move(work)) { __tsan_release(this); }
    HandedOver(const HandedOver &other) : work(other.work) { __tsan_release(this); }
    ~HandedOver() { __tsan_acquire(this); }
    void operator()() {
        __tsan_acquire(this);
        work();
        __tsan_release(this); // either thread may be the last to let go of it
    }

private:
    F work;
};

template<class F> HandedOver<F> handedOver(F work) { return HandedOver<F>(std::move(work)); }
#else
template<class F> F handedOver(F work) { return work; }
#endif
