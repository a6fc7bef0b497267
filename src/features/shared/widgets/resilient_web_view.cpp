#include "features/shared/widgets/resilient_web_view.h"

#include "core/log/debug_print.h"
#include "core/platform/opener.h"
#include "core/platform/platform_error.h"
#include "core/platform/web_view_loader.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/shared/domain/web_load_error.h"

#include <QApplication>
#include <QPainter>
#include <QTimer>
#include <QVBoxLayout>

namespace {

class Overlay : public QWidget {
public:
    Overlay(ThemeColor color, QWidget *parent) : QWidget(parent), color(color) {}

protected:
    void paintEvent(QPaintEvent *) override { QPainter(this).fillRect(rect(), color); }

private:
    const ThemeColor color;
};

class LargeIcon : public QWidget {
public:
    explicit LargeIcon(AppIcon icon) : icon(icon) { setFixedSize(48, 48); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        paintIcon(painter, icon, rect(),
                  AppTheme::current().isDark() ? withOpacity(Qt::white, 0.54) : withOpacity(Qt::black, 0.38));
    }

private:
    const AppIcon icon;
};

QColor messageColor() {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.70) : withOpacity(Qt::black, 0.54);
}

} // namespace

ResilientWebView::ResilientWebView(Scope &scope, ResilientWebViewOptions given, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      clock(scope.read(clockProvider)),
      options(std::move(given)),
      loadingOverlay(makeLoadingOverlay()),
      errorView(makeErrorView()) {
    setFocusPolicy(Qt::StrongFocus); // until the page takes it over
    setState(true);
}

// The dialog is there first, with its spinner: at its first use the engine stops the window for half a second and more.
bool ResilientWebView::event(QEvent *event) {
    if (event->type() == QEvent::Paint && !std::exchange(isShown, true))
        QTimer::singleShot(0, this, &ResilientWebView::createView);
    return QWidget::event(event);
}

QWidget *ResilientWebView::makeLoadingOverlay() {
    auto *overlay = new Overlay(options.backgroundColor, this);
    (new QVBoxLayout(overlay))->addWidget(new Spinner(40), 0, Qt::AlignCenter);
    return overlay;
}

QWidget *ResilientWebView::makeErrorView() {
    auto *overlay = new Overlay(options.backgroundColor, this);
    auto *column = new QVBoxLayout(overlay);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    errorLabel = new TextLabel({}, {.color = &messageColor, .alignment = Qt::AlignCenter});
    auto *retry = new Button("Retry", {.icon = AppIcon::refresh});
    overlay->setFocusProxy(retry);
    connect(retry, &QPushButton::clicked, this, &ResilientWebView::reload);
    column->addStretch();
    column->addWidget(new LargeIcon(AppIcon::offline), 0, Qt::AlignHCenter);
    column->addSpacing(Space::l);
    column->addWidget(errorLabel);
    column->addSpacing(Space::xl);
    column->addWidget(retry, 0, Qt::AlignHCenter);
    column->addStretch();
    return overlay;
}

void ResilientWebView::createView() {
    setState(true);
    try {
        view =
            scope.read(webViewModuleProvider)
                ->create({
                    .navigating = options.onNavigation,
                    .isShownHere = options.isShownHere,
                    .otherLink = [this](const QUrl &address) { followLink(scope, address); },
                    .loadStarted = [this] { onLoadStarted(); },
                    .loadFinished = [this](const QUrl &address) { onLoadFinished(address); },
                    .loadStopped = [this] { onLoadStopped(); },
                    .receivedError = [this](const QString &type,
                                            const QString &description) { handleReceivedError(type, description); },
                    .loadError = [this](const QUrl &address, int code,
                                        const QString &message) { handleLoadError(address, code, message); },
                    .historyChanged = options.onHistoryChanged,
                    .processTerminated = [this](bool didCrash, int exitCode) { handleProcessGone(didCrash, exitCode); },
                });
    } catch (const PlatformError &failure) {
        return setState(false, receivedErrorText(QString::fromUtf8(failure.what())));
    }
    view->setParent(this);
    view->setGeometry(rect());
    view->lower();
    view->show();
    setFocusProxy(view);
    options.onCreated(*view);
    view->load(options.request);
}

void ResilientWebView::setState(bool isLoading, const QString &message) {
    loading = isLoading;
    error = message;
    errorLabel->setText(message);
    loadingOverlay->setVisible(loading);
    errorView->setVisible(!error.isEmpty());
    if (error.isEmpty() || !view) return;
    if (isAncestorOf(QApplication::focusWidget())) errorView->setFocus();
    view->deleteLater(); // nothing loads behind the message
    view = nullptr;
}

void ResilientWebView::onLoadStarted() {
    if (!view) return;
    ++loads;
    setState(true);
}

void ResilientWebView::onLoadFinished(const QUrl &address) {
    if (!view) return;
    ++loads;
    setState(false);
    options.onLoadFinished(*view, address);
}

// What was shown before is still there.
void ResilientWebView::onLoadStopped() {
    if (view) setState(false);
}

void ResilientWebView::handleReceivedError(const QString &type, const QString &description) {
    debugPrint("[ResilientWebView] Received error - Type: " + type + ", Description: " + description);
    if (isAbortedLoad(0, description) || type.contains("CANCELLED")) return onLoadStopped();
    (void)tellSoon(receivedErrorText(description));
}

void ResilientWebView::handleLoadError(const QUrl &address, int code, const QString &message) {
    debugPrint(QStringLiteral("[ResilientWebView] Load error - URL: %1, Code: %2, Message: %3")
                   .arg(address.toString(QUrl::RemoveQuery | QUrl::RemoveFragment), QString::number(code), message));
    if (isAbortedLoad(code, message)) return onLoadStopped();
    (void)tellSoon(loadErrorText(code, message));
}

void ResilientWebView::handleProcessGone(bool didCrash, int exitCode) {
    debugPrint(QStringLiteral("[ResilientWebView] WebKit process terminated. didCrash: %1, exitCode: %2")
                   .arg(didCrash ? "true" : "false")
                   .arg(exitCode));
    ++loads;
    setState(false, "The page content process was terminated by the system. Tap Retry to reload.");
}

// A page that fails and at once loads something else has not failed for its reader.
Task<> ResilientWebView::tellSoon(QString message) {
    if (!view) co_return;
    const int load = ++loads;
    setState(true);
    co_await clock->delay(std::chrono::seconds(1));
    if (load == loads) setState(false, message);
}

void ResilientWebView::reload() { createView(); }

void ResilientWebView::resizeEvent(QResizeEvent *) {
    for (QWidget *layer : QWidgetList{view, loadingOverlay, errorView})
        if (layer) layer->setGeometry(rect());
}
