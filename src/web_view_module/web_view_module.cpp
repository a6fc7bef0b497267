// The only code that knows the browser engine. It includes the interface and nothing else of the application: a module
// has its own copies of constants such as providers.
#include "core/platform/web_view.h"

#include <QNetworkCookie>
#include <QQuickWindow>
#include <QTextDocument>
#include <QVBoxLayout>
#include <QWebEngineCookieStore>
#include <QWebEngineLoadingInfo>
#include <QWebEngineNewWindowRequest>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <QWebEngineUrlRequestInterceptor>
#include <QWebEngineView>

namespace {

// Changes the address of a navigation and keeps all else of the request.
class Navigations : public QWebEngineUrlRequestInterceptor {
public:
    Navigations(std::function<QUrl(const QUrl &)> decide, QObject *parent)
        : QWebEngineUrlRequestInterceptor(parent), decide(std::move(decide)) {}

    void interceptRequest(QWebEngineUrlRequestInfo &request) override {
        const bool isPage = request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeMainFrame;
        if (!isPage || request.requestMethod() != "GET") return;
        const QUrl address = decide(request.requestUrl());
        if (address != request.requestUrl()) request.redirect(address);
    }

private:
    const std::function<QUrl(const QUrl &)> decide;
};

// Knows whether the user has used the page since it last asked: without that it may not disturb him again.
class UserInput : public QObject {
public:
    explicit UserInput(QWidget *view) : QObject(view) { view->installEventFilter(this); }
    bool wasThere() { return std::exchange(isNew, false); }

    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() == QEvent::ChildAdded) static_cast<QChildEvent *>(event)->child()->installEventFilter(this);
        isNew |= event->type() == QEvent::MouseButtonPress || event->type() == QEvent::KeyPress;
        return QObject::eventFilter(object, event);
    }

private:
    bool isNew = true;
};

class EnginePage : public QWebEnginePage {
public:
    EnginePage(const WebViewEvents &events, QWebEngineView *view)
        : QWebEnginePage(view), events(events), input(new UserInput(view)) {}

protected:
    bool acceptNavigationRequest(const QUrl &address, NavigationType type, bool isMainFrame) override {
        static const QStringList pages{"http", "https", "about", "data", "blob"};
        const bool isPage = pages.contains(address.scheme()),
                   isForBrowser = isPage && isMainFrame && address.scheme().startsWith("http");
        if (isForBrowser && !events.isShownHere(address)) {
            if (input->wasThere()) events.otherLink(address);
            return false;
        }
        if (isPage) return QWebEnginePage::acceptNavigationRequest(address, type, isMainFrame);
        events.otherLink(address); // the engine asks after a click alone, and would hand any to the desktop
        return false;
    }
    void javaScriptAlert(const QUrl &page, const QString &text) override {
        if (input->wasThere()) QWebEnginePage::javaScriptAlert(page, plain(text));
    }
    bool javaScriptConfirm(const QUrl &page, const QString &text) override {
        return input->wasThere() && QWebEnginePage::javaScriptConfirm(page, plain(text));
    }
    bool javaScriptPrompt(const QUrl &page, const QString &text, const QString &initial, QString *answer) override {
        return input->wasThere() && QWebEnginePage::javaScriptPrompt(page, plain(text), initial, answer);
    }
    // What pages complain about is no business of the log that a user may send to support.
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString &, int, const QString &) override {}

private:
    // A message box takes markup for rich text, and opens the files that it names.
    static QString plain(const QString &text) {
        const QString shown = text.left(1000);
        return Qt::mightBeRichText(shown) ? shown.toHtmlEscaped().replace('\n', "<br>") : shown;
    }

    const WebViewEvents &events;
    UserInput *const input;
};

class EngineView : public WebView {
public:
    explicit EngineView(WebViewEvents given) : events(std::move(given)), view(new QWebEngineView) {
        auto *column = new QVBoxLayout(this);
        column->setContentsMargins(0, 0, 0, 0);
        column->addWidget(view);
        setFocusProxy(view);
        auto *page = new EnginePage(events, view);
        view->setPage(page);
        page->setBackgroundColor(Qt::white);
        page->setUrlRequestInterceptor(new Navigations(events.navigating, page));
        connect(page, &QWebEnginePage::loadingChanged, this, &EngineView::tellLoading);
        connect(page, &QWebEnginePage::urlChanged, this, events.historyChanged);
        connect(page, &QWebEnginePage::newWindowRequested, page, [page](const QWebEngineNewWindowRequest &request) {
            if (request.requestedUrl().scheme() != "about") page->load(request.requestedUrl()); // there is one window
        });
        connect(page, &QWebEnginePage::renderProcessTerminated, this, [this](auto status, int exitCode) {
            events.processTerminated(status != QWebEnginePage::NormalTerminationStatus, exitCode);
        });
    }

    void load(const QUrl &address) override { view->load(address); }
    void reload() override { view->reload(); }
    void runScript(const QString &script) override { view->page()->runJavaScript(script); }

private:
    const WebViewEvents events;
    QWebEngineView *const view;

    void tellLoading(const QWebEngineLoadingInfo &info) {
        using Info = QWebEngineLoadingInfo;
        // A page that the site itself shows for a missing one is a page too.
        const bool isPage = info.errorDomain() == Info::HttpStatusCodeDomain && !info.isErrorPage();
        if (info.status() == Info::LoadStartedStatus) return events.loadStarted();
        if (info.status() == Info::LoadStoppedStatus) return events.loadStopped();
        if (info.status() == Info::LoadSucceededStatus || isPage) return events.loadFinished(info.url());
        if (info.errorDomain() == Info::ConnectionErrorDomain || info.errorDomain() == Info::DnsErrorDomain)
            return events.receivedError(info.errorString(), {});
        events.loadError(info.url(), info.errorCode(),
                         info.errorDomain() == Info::HttpStatusCodeDomain ? "no page" : info.errorString());
    }
};

class EngineModule : public QObject, public WebViewModule {
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "velquarin.WebViewModule/3")
    Q_INTERFACES(WebViewModule)
public:
    // A view that the graphics card draws makes Qt build the whole window anew, which is black until then.
    EngineModule() { QQuickWindow::setGraphicsApi(QSGRendererInterface::Software); }
    WebView *create(WebViewEvents events) override {
        if (!store) watchCookies();
        return new EngineView(std::move(events));
    }
    void deleteCookies() override {
        QWebEngineProfile::defaultProfile()->cookieStore()->deleteAllCookies();
        cookies.clear();
    }
    bool hasCookie(const QUrl &site, const QByteArray &name) override {
        return std::any_of(cookies.begin(), cookies.end(), [&](const QNetworkCookie &cookie) {
            const QString domain = cookie.domain(); // ".example.org" is for all hosts below, too
            const bool isSent = domain.startsWith('.') ? ('.' + site.host()).endsWith(domain) : site.host() == domain;
            return isSent && cookie.name() == name;
        });
    }

private:
    // The engine can't be asked for its cookies; it only tells of changes.
    void watchCookies() {
        store = QWebEngineProfile::defaultProfile()->cookieStore();
        const auto remove = [this](const QNetworkCookie &cookie) {
            cookies.removeIf([&cookie](const QNetworkCookie &each) { return each.hasSameIdentifier(cookie); });
        };
        connect(store, &QWebEngineCookieStore::cookieRemoved, this, remove);
        connect(store, &QWebEngineCookieStore::cookieAdded, this, [this, remove](const QNetworkCookie &cookie) {
            remove(cookie);
            cookies.append(cookie);
        });
    }

    QWebEngineCookieStore *store = nullptr;
    QList<QNetworkCookie> cookies;
};

} // namespace

#include "web_view_module.moc"
