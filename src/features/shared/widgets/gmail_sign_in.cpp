#include "features/shared/widgets/gmail_sign_in.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<bool>;
using SignIn = Task<std::shared_ptr<GmailApi>>;

Task<> closeAfter(SignIn signIn, Close close) {
    co_await signIn.finish();
    close();
}

QWidget *makeContent(const Close &close) {
    auto *content = new QWidget;
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::l);
    row->addWidget(new Spinner(28), 0, Qt::AlignTop);
    row->addWidget(
        new TextLabel("Your browser has opened a page that asks for your consent. Once you have given it, Velquarin "
                      "goes on by itself.",
                      {.color = AppColors::subtleText}),
        1);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined, .padding = QSize(20, 11), .minimumHeight = 42});
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins({});
    column->setSpacing(Space::xl);
    column->addLayout(row);
    column->addWidget(cancel, 0, Qt::AlignRight);
    return content;
}

Task<> tellThatTheBrowserWaits(QWidget *context, SignIn signIn) { // until it doesn't, or the user gives up
    const AppDialogOptions options{.title = "Sign In to Gmail", .maxWidth = 440, .barrierDismissible = false};
    co_await CustomAppDialog::show<bool>(context, options, [&signIn](const Close &close) {
        (void)closeAfter(signIn, close);
        return makeContent(close);
    });
}

} // namespace

Task<std::shared_ptr<GmailApi>> signInToGmail(Scope &scope, QWidget *context) {
    const QPointer<QWidget> screen = context;
    const auto gmail = scope.read(gmailServiceProvider);
    if (const auto known = co_await gmail->mailbox()) co_return known;
    if (!screen) co_return nullptr;
    const SignIn signIn = gmail->signIn();
    if (!signIn.ready()) co_await tellThatTheBrowserWaits(screen, signIn);
    if (signIn.ready()) co_return signIn.result();
    gmail->cancelSignIn();
    co_return nullptr; // whatever comes of it: the user has said no
}
