// Runs the tests of one source file (--file=json_test.cpp), or all of them.
#include "core/async/on_worker.h"
#include "core/async/thread_sanitizer.h"
#include "core/theme/apply_theme.h"
#include "support/run_loop.h"

#include <QApplication>
#include <gtest/gtest.h>

#include <cstdarg>
#include <dlfcn.h>
#include <sched.h>

namespace {

std::string testsOfFile(const QByteArray &name) {
    std::string filter;
    const auto *all = testing::UnitTest::GetInstance();
    for (int i = 0; i < all->total_test_suite_count(); ++i) {
        const auto *suite = all->GetTestSuite(i);
        for (int j = 0; j < suite->total_test_count(); ++j) {
            const auto *test = suite->GetTestInfo(j);
            if (QByteArray(test->file()).endsWith("/" + name))
                filter += std::string(suite->name()) + "." + test->name() + ":";
        }
    }
    return filter;
}

// Work that was running learns that what it belonged to is gone, and ends before the next test begins.
struct LastTurn : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo &) override {
        waitForWorkers();
        runPending();
    }
};

// A widget that is made visible before it has a parent flashes up as a tiny window of its own, which may take the focus.
class EarlyWindows : public QObject {
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() != QEvent::Show && event->type() != QEvent::ParentChange) return false; // it may be no widget
        const QObject *parent = object->parent();
        if (event->type() == QEvent::Show && !parent) object->setProperty("wasWindow", true);
        if (event->type() == QEvent::ParentChange && parent && object->property("wasWindow").toBool())
            ADD_FAILURE() << typeid(*object).name() << " \"" << object->property("text").toString().toStdString()
                          << "\" was shown before it had a parent, a " << typeid(*parent).name();
        return false;
    }
};

} // namespace

// For runs with ASAN_OPTIONS=detect_leaks=1: what libraries keep until the end, and a program that stays open.
extern "C" const char *__lsan_default_suppressions() {
    return "leak:libQt6WebEngineCore\nleak:QScroller::grabGesture\nleak:libfontconfig\nleak:libudev\n"
           "leak:runProgram\n";
}

// No test cuts the power. On a busy disk most of their time would go by here.
extern "C" int fsync(int) { return 0; }
extern "C" int fdatasync(int) { return 0; }

#ifdef HAS_THREAD_SANITIZER
// The sanitizer's own takes what Qt starts for a copy of this program, and ends both.
extern "C" int clone(int (*child)(void *), void *stack, int flags, void *given, ...) noexcept {
    std::va_list more;
    va_start(more, given);
    void *const parent = va_arg(more, void *), *const storage = va_arg(more, void *), *const id = va_arg(more, void *);
    va_end(more);
    static const auto plain = reinterpret_cast<decltype(&clone)>(dlsym(RTLD_NEXT, "clone"));
    return plain(child, stack, flags, given, parent, storage, id);
}
#endif

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    QApplication application(argc, argv);
    QCoreApplication::setApplicationName("velquarin-tests");
    QApplication::setEffectEnabled(Qt::UI_General, false); // no test waits for a movement to end
    applyTheme(AppTheme::light());
    EarlyWindows earlyWindows;
    application.installEventFilter(&earlyWindows);
    for (const QString &argument : QCoreApplication::arguments().mid(1)) {
        if (!argument.startsWith("--file=")) continue;
        const std::string filter = testsOfFile(argument.mid(7).toUtf8());
        if (filter.empty()) {
            qCritical("no test in %s", qUtf8Printable(argument));
            return 1;
        }
        GTEST_FLAG_SET(filter, filter);
    }
    testing::UnitTest::GetInstance()->listeners().Append(new LastTurn);
    return RUN_ALL_TESTS();
}
