#pragma once
// A web page that covers its loading with a spinner, forgives loads that were only replaced or stopped, and tells of
// real failures with a button to try again.
#include "core/async/clock.h"
#include "core/platform/web_view.h"
#include "core/theme/app_theme.h"

class TextLabel;

inline constexpr int pageMargin = 5; // keeps the square corners of a page inside the round ones of its dialog

struct ResilientWebViewOptions {
    QUrl request;
    std::function<void(WebView &)> onCreated = [](WebView &) {};
    std::function<void(WebView &, const QUrl &)> onLoadFinished = [](WebView &, const QUrl &) {};
    std::function<QUrl(const QUrl &)> onNavigation = WebViewEvents().navigating;
    std::function<bool(const QUrl &)> isShownHere = WebViewEvents().isShownHere;
    std::function<void(const QUrl &)> onHistoryChanged = [](const QUrl &) {};
    ThemeColor backgroundColor = &AppTheme::scaffoldBackground;
};

class ResilientWebView : public QWidget {
public:
    ResilientWebView(Scope &scope, ResilientWebViewOptions options, QWidget *parent = nullptr);

    bool isLoading() const { return loading; }
    const QString &errorMessage() const { return error; }

protected:
    bool event(QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    Scope &scope;
    const std::shared_ptr<Clock> clock;
    const ResilientWebViewOptions options;
    WebView *view = nullptr;
    QWidget *loadingOverlay, *errorView;
    TextLabel *errorLabel;
    bool isShown = false, loading = true;
    QString error;
    int loads = 0; // a failure is told only while no other load has begun or ended

    QWidget *makeLoadingOverlay();
    QWidget *makeErrorView();
    void createView();
    void setState(bool isLoading, const QString &message = {});
    void onLoadStarted();
    void onLoadFinished(const QUrl &address);
    void onLoadStopped();
    void handleReceivedError(const QString &type, const QString &description);
    void handleLoadError(const QUrl &address, int code, const QString &message);
    void handleProcessGone(bool didCrash, int exitCode);
    Task<> tellSoon(QString message);
    void reload();
};
