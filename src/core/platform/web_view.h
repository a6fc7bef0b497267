#pragma once
// A web page in a widget. The browser engine behind it costs much and is needed rarely, so it lives in a module of its
// own that is loaded at its first use; see web_view_loader.h.
#include <QUrl>
#include <QWidget>

#include <functional>

struct WebViewEvents {
    // Before each navigation of the page, not of its frames: the address to go to. A sent form keeps its own.
    std::function<QUrl(const QUrl &address)> navigating = [](const QUrl &address) { return address; };
    // Whether a page may be shown here; others are for the user's own browser, which is better kept up to date.
    std::function<bool(const QUrl &address)> isShownHere = [](const QUrl &) { return true; };
    // The user has followed a link that isn't shown here, such as an e-mail address or a phone number.
    std::function<void(const QUrl &address)> otherLink = [](const QUrl &) {};
    std::function<void()> loadStarted = [] {};
    std::function<void(const QUrl &address)> loadFinished = [](const QUrl &) {}; // well
    std::function<void()> loadStopped = [] {};
    // No connection to the page.
    std::function<void(const QString &type, const QString &description)> receivedError = [](auto &&...) {};
    // Any other failure.
    std::function<void(const QUrl &address, int code, const QString &message)> loadError = [](auto &&...) {};
    std::function<void(const QUrl &address)> historyChanged = [](const QUrl &) {};
    std::function<void(bool didCrash, int exitCode)> processTerminated = [](bool, int) {};
};

class WebView : public QWidget {
public:
    virtual void load(const QUrl &address) = 0;
    virtual void reload() = 0;
    virtual void runScript(const QString &script) = 0;
};

class WebViewModule {
public:
    virtual ~WebViewModule() = default;
    virtual WebView *create(WebViewEvents events) = 0;                    // belongs to the caller
    virtual void deleteCookies() = 0;                                     // of all pages, which signs out everywhere
    virtual bool hasCookie(const QUrl &site, const QByteArray &name) = 0; // that the site would get
};
Q_DECLARE_INTERFACE(WebViewModule, "velquarin.WebViewModule/3")
