#include "features/shared/widgets/tell_failure.h"

#include "features/shared/widgets/toasts.h"

#include <QPointer>
#include <QWidget>

namespace {

Task<bool> done(Task<> work) {
    co_await work;
    co_return true;
}

} // namespace

Task<bool> tellFailure(const QWidget *screen, Task<> work, QString complaint) {
    return tellFailure(screen, done(work), complaint);
}

Task<bool> tellFailure(const QWidget *screen, Task<bool> work, QString complaint) {
    const QPointer<const QWidget> context = screen;
    try {
        co_return co_await work;
    } catch (const Abandoned &) {
        co_return false; // the application ends
    } catch (const std::exception &failure) {
        showSnackBar({.text = complaint + QString::fromUtf8(failure.what()),
                      .background = &AppTheme::error,
                      .context = context});
        co_return false;
    }
}
