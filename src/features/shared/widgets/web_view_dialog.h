#pragma once
// The in-app browser: one web page in a dialog. Documentation pages are fitted into it and can hide their navigation.
#include "core/async/task.h"

#include <QPointer>
#include <QUrl>
#include <QWidget>

class Scope;
class SidebarToggle;
class WebView;

// Done when it closes. Pages that aren't shown here open in the user's browser.
using PageFilter = std::function<bool(const QUrl &)>;
Task<> showWebViewDialog(QWidget *context, Scope &scope, const QUrl &url, bool fullScreen = false,
                         const PageFilter &isShownHere = {});

class WebViewDialog : public QWidget {
public:
    WebViewDialog(Scope &scope, const QUrl &url, SidebarToggle *toggle,
                  const PageFilter &isShownHere); // the toggle lies in the dialog's header
    QSize sizeHint() const override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    QPointer<WebView> view;
    const QPointer<SidebarToggle> toggle;

    void onLoadFinished(const QUrl &address);
    void toggleSidebar();
    void fitWindow();
};
