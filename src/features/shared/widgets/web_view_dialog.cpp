#include "features/shared/widgets/web_view_dialog.h"

#include "core/platform/installation.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/utils/tracking_links.h"
#include "core/widgets/button.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/resilient_web_view.h"

#include <QFile>
#include <QShortcut>
#include <QTextStream>
#include <QVBoxLayout>
#include <QVariantAnimation>

namespace {

constexpr int topGap = 52, sidebarHeightReduction = 56;
constexpr int widestIconOnly = 500;

// Addresses that a user visits are no business of the log that he may send to support.
void print(const QString &line) { QTextStream(stdout) << line << Qt::endl; }

QString pageScript(bool collapsed) {
    QFile file(":/web/documentation_page.js");
    if (!file.open(QIODevice::ReadOnly)) return {};
    const QString function = QString::fromUtf8(file.readAll());
    return QStringLiteral("(%1\n)(%2, %3, %4)")
        .arg(function, QString::number(topGap), QString::number(sidebarHeightReduction), collapsed ? "true" : "false");
}

QUrl navigationTo(const QUrl &address, const QString &siteDomain) {
    print("WebView navigating to: " + address.toString());
    const QUrl tracked = withTracking(address, siteDomain);
    if (tracked != address) print("Tracking URI modified, loading: " + tracked.toString());
    return tracked;
}

QSize dialogSize(QSize window) {
    const bool isWide = window.width() >= wideWindow;
    return (QSizeF(window.width() * (isWide ? 0.9 : 0.95), window.height() * (isWide ? 0.9 : 0.7)))
        .toSize()
        .boundedTo({1000, window.height()});
}

} // namespace

// Hides and shows the navigation of a documentation page. Tinted while that is hidden.
class SidebarToggle : public Button {
public:
    SidebarToggle() : Button({}) {
        tint.setDuration(motion(180));
        tint.setStartValue(0.0);
        tint.setEndValue(0.15);
        connect(&tint, &QVariantAnimation::valueChanged, this, &SidebarToggle::describe);
        describe();
    }
    bool isCollapsed() const { return collapsed; }
    void setCollapsed(bool on) {
        collapsed = on;
        tint.setDirection(on ? QVariantAnimation::Forward : QVariantAnimation::Backward);
        tint.start();
        describe();
    }
    void setCompact(bool on) {
        compact = on;
        describe();
    }

private:
    bool collapsed = false, compact = false;
    QVariantAnimation tint;

    void describe() {
        const QString name = collapsed ? "Show Sidebar" : "Hide Sidebar";
        setText(compact ? QString() : name);
        setAccessibleName(name);
        setPlainToolTip(this, collapsed ? "Show Navigation Menu" : "Hide Navigation Menu");
        setLook({.kind = compact ? ButtonKind::icon : ButtonKind::outlined,
                 .icon = collapsed ? AppIcon::menu : AppIcon::menuOpen,
                 .background = withOpacity(AppTheme::current().primary, tint.state() == QVariantAnimation::Running
                                                                            ? tint.currentValue().toDouble()
                                                                            : collapsed * 0.15),
                 .border = &AppTheme::divider,
                 .padding = QSize(compact ? 10 : 12, 8),
                 .iconSize = compact ? 20 : 18,
                 .minimumHeight = ButtonHeight::bar});
    }
};

static Task<> closed(Task<std::optional<bool>> dialog) { co_await dialog; }

Task<> showWebViewDialog(QWidget *context, Scope &scope, const QUrl &url, bool fullScreen,
                         const PageFilter &isShownHere) {
    auto *toggle = url.toString().contains("documentation") ? new SidebarToggle : nullptr;
    AppDialogOptions options{
        .leading = toggle, .contentPadding = QMargins(), .fullScreen = fullScreen, .contentScrolls = false};
    if (toggle) options.titlePadding = QMargins(30, Space::s, 18, Space::s);
    return closed(CustomAppDialog::show<bool>(
        context, options, [&](const auto &) { return new WebViewDialog(scope, url, toggle, isShownHere); }));
}

WebViewDialog::WebViewDialog(Scope &scope, const QUrl &url, SidebarToggle *toggle, const PageFilter &isShownHere)
    : toggle(toggle) {
    const QString siteDomain = scope.read(installationProvider).siteDomain;
    auto *page = new ResilientWebView(
        scope, {
                   .request = withTracking(url, siteDomain),
                   .onCreated = [this](WebView &created) { view = &created; },
                   .onLoadFinished = [this](WebView &, const QUrl &address) { onLoadFinished(address); },
                   .onNavigation = [siteDomain](const QUrl &address) { return navigationTo(address, siteDomain); },
                   .isShownHere = isShownHere ? isShownHere : WebViewEvents().isShownHere,
               });
    auto *column = new QVBoxLayout(this);
    column->addWidget(page);
    column->setContentsMargins(pageMargin, 0, pageMargin, pageMargin);
    setFocusProxy(page);
    if (toggle) connect(toggle, &QPushButton::clicked, this, &WebViewDialog::toggleSidebar);
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, // the page keeps the key to itself
            [this] { CustomAppDialog::around(this)->dismiss(); });
}

QSize WebViewDialog::sizeHint() const { return {10'000, 10'000}; } // as large as the dialog may be

void WebViewDialog::onLoadFinished(const QUrl &address) {
    print("WebView stopped loading at: " + address.toString());
    view->setFocus();
    view->runScript(pageScript(toggle && toggle->isCollapsed()));
}

void WebViewDialog::toggleSidebar() {
    toggle->setCollapsed(!toggle->isCollapsed());
    if (view)
        view->runScript(QStringLiteral("window.__toggleSidebar?.(%1)").arg(toggle->isCollapsed() ? "true" : "false"));
}

void WebViewDialog::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    window()->installEventFilter(this);
    fitWindow();
}

bool WebViewDialog::eventFilter(QObject *object, QEvent *event) {
    if (event->type() == QEvent::Resize) fitWindow();
    return QWidget::eventFilter(object, event);
}

void WebViewDialog::fitWindow() {
    auto *dialog = CustomAppDialog::around(this);
    const QSize window = this->window()->size();
    if (!dialog) return;
    dialog->setMaxSize(dialogSize(window));
    if (toggle) toggle->setCompact(window.width() < widestIconOnly);
}
