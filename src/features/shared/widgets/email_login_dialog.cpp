#include "features/shared/widgets/email_login_dialog.h"

#include "core/platform/web_view_loader.h"
#include "core/theme/measures.h"
#include "core/widgets/shown_window.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/resilient_web_view.h"

#include <QVBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<bool>;

class LoginPage : public QWidget {
public:
    LoginPage(Scope &scope, WebMail mail, const Close &close) : scope(scope), mail(mail), close(close) {
        auto *page = new ResilientWebView(
            scope, {.request = loginPage(mail, scope.read(installationProvider)),
                    .onLoadFinished =
                        [this](WebView &view, const QUrl &address) {
                            view.setFocus();
                            closeWhenSignedIn(address);
                        },
                    .onHistoryChanged = [this](const QUrl &address) { closeWhenSignedIn(address); }});
        auto *column = new QVBoxLayout(this);
        column->setContentsMargins(pageMargin, 0, pageMargin, pageMargin);
        column->addWidget(page);
        setFocusProxy(page);
    }
    QSize sizeHint() const override { return {10'000, 10'000}; } // as large as the dialog may be

private:
    void closeWhenSignedIn(const QUrl &address) {
        const Installation &installation = scope.read(installationProvider);
        const bool isDone = isBehindLogin(address, mail, installation) ||
                            (mail == WebMail::Outlook &&
                             scope.read(webViewModuleProvider)->hasCookie(installation.outlook.mailbox, "MSPAuth"));
        if (isDone) close(true);
    }

    Scope &scope;
    const WebMail mail;
    const Close close;
};

} // namespace

Task<bool> signInToWebMail(Scope &scope, QWidget *context, WebMail mail) {
    const QSize window = shownWindow(context)->size();
    const bool isWide = window.width() >= wideWindow;
    const AppDialogOptions options{.badge = AppIcon::logIn,
                                   .title = "Sign In",
                                   .maxWidth = std::min(600, int(window.width() * (isWide ? 0.7 : 0.9))),
                                   .maxHeight = int(window.height() * (isWide ? 0.85 : 0.9)),
                                   .contentPadding = QMargins(),
                                   .barrierDismissible = false,
                                   .contentScrolls = false};
    const auto signedIn = co_await CustomAppDialog::show<bool>(
        context, options, [&](const Close &close) { return new LoginPage(scope, mail, close); });
    co_return signedIn.value_or(false);
}
