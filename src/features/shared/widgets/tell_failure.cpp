#include "features/shared/widgets/tell_failure.h"

#include "features/shared/widgets/toasts.h"

#include <QPointer>
#include <QWidget>

Task<bool> tellFailure(const QWidget *screen, Task<> work, QString complaint) {
    const QPointer<const QWidget> context = screen;
    try {
        co_await work;
        co_return true;
    } catch (const Abandoned &) {
        co_return false; // the application ends
    } catch (const std::exception &failure) {
        showSnackBar({.text = complaint + QString::fromUtf8(failure.what()),
                      .background = &AppTheme::error,
                      .context = context});
        co_return false;
    }
}
