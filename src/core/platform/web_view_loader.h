#pragma once
#include "core/platform/web_view.h"
#include "core/state/scope.h"

// Fails with PlatformError when the module isn't installed.
std::shared_ptr<WebViewModule> loadWebViewModule(Ref &ref);
inline constexpr Service<WebViewModule> webViewModuleProvider{&loadWebViewModule};

// Of all pages that were shown. Cookies end with the application: while the module isn't loaded there are none, and
// nobody waits for it.
void deleteWebCookies();
bool hasWebCookie(const QUrl &site, const QByteArray &name); // that the site would get
