// Preloaded into any Qt program it tells, at the file descriptor FIRST_PICTURE, when the first picture of a window has
// gone to the screen. So the program itself is measured as it is.
#include <QBackingStore>

#include <cstdlib>
#include <ctime>
#include <dlfcn.h>
#include <unistd.h>

void QBackingStore::flush(const QRegion &region, QWindow *window, const QPoint &offset) {
    using Flush = void (*)(QBackingStore *, const QRegion &, QWindow *, const QPoint &);
    static const auto flush =
        reinterpret_cast<Flush>(dlsym(RTLD_NEXT, "_ZN13QBackingStore5flushERK7QRegionP7QWindowRK6QPoint"));
    flush(this, region, window, offset);
    if (const char *report = std::getenv("FIRST_PICTURE")) {
        timespec now{};
        clock_gettime(CLOCK_MONOTONIC, &now);
        if (write(std::atoi(report), &now, sizeof now) < 0) std::abort();
        unsetenv("FIRST_PICTURE");
    }
}
