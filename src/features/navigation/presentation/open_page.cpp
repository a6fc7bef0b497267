#include "features/navigation/presentation/open_page.h"

#include "core/widgets/button.h"
#include "features/shared/widgets/custom_app_dialog.h"

Task<> openPage(QWidget *context, AppPage page, WindowPageRequest request) {
    const WindowPage entry = request.scope.read(pageTableProvider)->overWindow.value(page);
    if (!entry.make) co_return;
    auto *back = new IconButton(AppIcon::arrowBack, "Back");
    const AppDialogOptions options{.title = entry.title,
                                   .titleView = entry.makeBar ? entry.makeBar(request) : nullptr,
                                   .leading = back,
                                   .showCloseButton = false,
                                   .fullScreen = true,
                                   .isPage = true,
                                   .contentScrolls = false};
    co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        QObject::connect(back, &Button::clicked, back, [close] { close(); });
        return entry.make(request);
    });
}
