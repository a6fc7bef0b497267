#include "core/platform/web_view_loader.h"

#include "core/platform/platform_error.h"

#include <QApplication>
#include <QOpenGLContext>
#include <QPluginLoader>

#include <unistd.h>

Q_GUI_EXPORT void qt_gl_set_global_share_context(QOpenGLContext *context);

namespace {

WebViewModule *loaded = nullptr; // as the module itself, one for the whole process

} // namespace

void deleteWebCookies() {
    if (loaded) loaded->deleteCookies();
}

bool hasWebCookie(const QUrl &site, const QByteArray &name) { return loaded && loaded->hasCookie(site, name); }

std::shared_ptr<WebViewModule> loadWebViewModule(Ref &) {
    // The engine wants a context to share from before the application exists; it also takes one made just before it
    // loads.
    if (!QOpenGLContext::globalShareContext()) {
        auto *shared = new QOpenGLContext(qApp);
        shared->create();
        qt_gl_set_global_share_context(shared);
    }
    if (geteuid() == 0) qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1"); // it refuses to start one for root
    QPluginLoader loader("web_view_module");
    loaded = qobject_cast<WebViewModule *>(loader.instance());
    if (!loaded) throw PlatformError(loader.errorString());
    return {loaded, [](WebViewModule *) {}}; // it stays loaded
}
