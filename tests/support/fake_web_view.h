#pragma once
// A web view without a browser: a test says what happens to the page.
//     const auto pages = std::make_shared<FakeWebViewModule>();
//     scope.provide(webViewModuleProvider, pages);
//     pages->views.last()->events.loadFinished(address);
#include "core/platform/web_view_loader.h"

#include <QPointer>

class FakeWebView : public WebView {
public:
    explicit FakeWebView(WebViewEvents events) : events(std::move(events)) {}
    void load(const QUrl &address) override { loaded.append(address); }
    void reload() override { ++reloads; }
    void runScript(const QString &script) override { scripts.append(script); }

    const WebViewEvents events;
    QList<QUrl> loaded;
    QStringList scripts;
    int reloads = 0;
};

class FakeWebViewModule : public WebViewModule {
public:
    WebView *create(WebViewEvents events) override {
        views.append(new FakeWebView(std::move(events)));
        return views.last();
    }
    void deleteCookies() override {}
    bool hasCookie(const QUrl &site, const QByteArray &name) override { return cookies[site.host()].contains(name); }
    QHash<QString, QByteArrayList> cookies; // names by host
    QList<QPointer<FakeWebView>> views;
};
