// The real browser engine, on a site of this machine.
#include "core/platform/web_view_loader.h"

#include "support/run_loop.h"

#include <QtNetwork>
#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

// Answers each request with the same page, or with nothing when the address says "missing".
class Site : public QTcpServer {
public:
    QByteArray content = "<form method=post action=/sent></form><a href=/next target=_blank>Next</a>";
    QByteArray movedTo; // where "/moved" leads
    QByteArrayList requests;
    bool knowsVisitor = false; // by a cookie in the last request

    Site() {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket *socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, socket, [=, this] { answer(*socket); });
        });
    }
    QUrl at(const QString &path) const { return QUrl(QString("http://127.0.0.1:%1%2").arg(serverPort()).arg(path)); }

private:
    void answer(QTcpSocket &socket) {
        const QByteArray request = socket.readAll(), first = request.left(request.indexOf(" HTTP/"));
        const bool isPage = !first.contains("favicon");
        if (isPage) {
            requests.append(first);
            knowsVisitor = request.contains("visitor=7");
        }
        const bool isMissing = first.contains("missing");
        const QByteArray page = isMissing ? "" : content;
        socket.write(isMissing                  ? "HTTP/1.1 404 Not Found\r\n"
                     : first.endsWith("/moved") ? "HTTP/1.1 302 Found\r\nLocation: " + movedTo + "\r\n"
                                                : "HTTP/1.1 200 OK\r\n");
        if (isPage) socket.write("Set-Cookie: visitor=7\r\n");
        socket.write("Content-Type: text/html\r\nConnection: close\r\nContent-Length: " +
                     QByteArray::number(page.size()) + "\r\n\r\n" + page);
        socket.disconnectFromHost();
    }
};

TEST(WebViewModule, LoadsPagesAndTellsWhatBecameOfThem) {
    QCoreApplication::addLibraryPath(QCoreApplication::applicationDirPath() + "/..");
    Scope scope;
    Site site;
    EXPECT_FALSE(hasWebCookie(site.at("/"), "visitor")) << "nothing is loaded for that";
    QStringList told;
    const auto next = [&] {
        EXPECT_TRUE(runUntil([&] { return !told.isEmpty(); }));
        return told.isEmpty() ? QString() : told.takeFirst();
    };
    QWidget window;
    window.resize(300, 200);
    window.show();
    const WId builtAs = window.winId();
    const std::unique_ptr<WebView> view(
        scope.read(webViewModuleProvider)
            ->create({
                .navigating =
                    [](QUrl address) {
                        address.setQuery("source=app");
                        return address;
                    },
                .loadFinished = [&](const QUrl &address) { told.append(address.path()); },
                .receivedError = [&](const QString &type, const QString &) { told.append(type); },
                .loadError = [&](const QUrl &, int code, const QString &) { told.append(QString::number(code)); },
            }));
    view->setParent(&window);
    view->resize(window.size());
    view->show();
    EXPECT_EQ(window.winId(), builtAs) << "a window that is built anew is black until then";

    view->load(site.at("/docs"));
    EXPECT_EQ(next(), "/docs");
    view->runScript("document.querySelector('a').click()");
    EXPECT_EQ(next(), "/next");
    view->runScript("document.querySelector('form').submit()");
    EXPECT_EQ(next(), "/sent");
    EXPECT_TRUE(site.knowsVisitor);
    EXPECT_TRUE(hasWebCookie(site.at("/"), "visitor"));
    EXPECT_FALSE(hasWebCookie(QUrl("http://example.org"), "visitor"));
    EXPECT_EQ(site.requests, QByteArrayList({"GET /docs?source=app", "GET /next?source=app", "POST /sent"}));

    deleteWebCookies();
    EXPECT_FALSE(hasWebCookie(site.at("/"), "visitor"));
    view->load(site.at("/docs"));
    EXPECT_EQ(next(), "/docs");
    EXPECT_FALSE(site.knowsVisitor);

    view->load(site.at("/missing"));
    EXPECT_EQ(next(), "404");
    site.close();
    view->load(site.at("/docs"));
    EXPECT_EQ(next(), "net::ERR_CONNECTION_REFUSED");
}

TEST(WebViewModule, PagesOfOtherSitesAreHandedToTheUsersBrowser) {
    QCoreApplication::addLibraryPath(QCoreApplication::applicationDirPath() + "/..");
    Scope scope;
    Site site;
    QUrl other = site.at("/trap");
    other.setHost("localhost");
    site.movedTo = other.toEncoded();
    site.content = "<a href='" + other.toEncoded() + "' target=_blank>Trap</a>";
    QList<QUrl> handedOver;
    int loaded = 0;
    const std::unique_ptr<WebView> view(
        scope.read(webViewModuleProvider)
            ->create({.isShownHere = [](const QUrl &address) { return address.host() == "127.0.0.1"; },
                      .otherLink = [&](const QUrl &address) { handedOver.append(address); },
                      .loadFinished = [&](const QUrl &) { ++loaded; }}));
    view->resize(300, 200);
    view->show();
    view->load(site.at("/moved"));
    ASSERT_TRUE(runUntil([&] { return !handedOver.isEmpty(); }));
    view->load(site.at("/"));
    ASSERT_TRUE(runUntil([&] { return loaded == 1; }));
    view->runScript("document.querySelector('a').click(); location = document.querySelector('a').href");
    view->runScript("fetch('/done')");
    ASSERT_TRUE(runUntil([&] { return site.requests.contains("GET /done"); }));
    EXPECT_EQ(handedOver, QList<QUrl>{other}) << "without the user's hand no more windows open";
    EXPECT_FALSE(site.requests.contains("GET /trap"));
}

TEST(WebViewModule, LeavesTheUserInPeace) {
    QCoreApplication::addLibraryPath(QCoreApplication::applicationDirPath() + "/..");
    Scope scope;
    Site site;
    site.content = "<a href='smb://host/share' style='position:fixed;inset:0'>Files</a><script>"
                   "onclick = () => setTimeout(() => { alert('<b>1</b>'); alert('2'); document.title = 'done' });"
                   "console.error('private')</script>";
    QStringList told;
    QWidget window;
    window.resize(300, 200);
    window.show();
    const std::unique_ptr<WebView> view(
        scope.read(webViewModuleProvider)
            ->create({.otherLink = [&](const QUrl &address) { told.append(address.toString()); },
                      .loadFinished = [&](const QUrl &) { told.append("loaded"); }}));
    view->setParent(&window);
    view->resize(window.size());
    view->show();
    view->load(site.at("/"));
    ASSERT_TRUE(runUntil([&] { return told.contains("loaded"); }));

    int boxes = 0;
    QTimer closing;
    QObject::connect(&closing, &QTimer::timeout, [&] {
        auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!box) return;
        ++boxes;
        box->accept();
    });
    closing.start(20);
    view->runScript("for (let i = 0; i < 20; ++i) alert(i); document.querySelector('a').click()");
    view->runScript("location = 'tel:1'");
    // Chromium drops clicks until the page has been painted.
    view->runScript("requestAnimationFrame(() => requestAnimationFrame(() => fetch('/painted')))");
    ASSERT_TRUE(runUntil([&] { return site.requests.contains("GET /painted"); }));
    EXPECT_LE(boxes, 1) << "each would need a click of its own";
    QWidget *page = view->findChild<QWidget *>("", Qt::FindChildrenRecursively);
    while (page && page->focusProxy()) page = page->focusProxy();
    ASSERT_TRUE(page);
    QTest::mouseClick(page, Qt::LeftButton, {}, {100, 100});
    EXPECT_TRUE(runUntil([&] { return told.contains("smb://host/share"); }));
}

} // namespace
