#include "core/platform/opener.h"

#include "core/http/web_address.h"
#include "core/platform/mail_program.h"
#include "core/platform/platform_error.h"
#include "core/platform/run_program.h"
#include "core/platform/session_bus.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QStandardPaths>

namespace {

constexpr BusMethod showItems{"org.freedesktop.FileManager1", "/org/freedesktop/FileManager1",
                              "org.freedesktop.FileManager1", "ShowItems"};

// Qt lets the browser's window come to the front, but never learns whether there is one.
Task<bool> openPage(QUrl address) {
    if (!QStandardPaths::findExecutable("x-www-browser").isEmpty()) co_return QDesktopServices::openUrl(address);
    try {
        co_await runProgram({.name = "xdg-open",
                             .arguments = {QString::fromLatin1(address.toEncoded())},
                             .settled = std::chrono::seconds(5)});
        co_return true;
    } catch (const PlatformError &) {
        co_return false;
    }
}

Task<bool> openDraft(QUrl address, std::shared_ptr<DesktopFailures> failures) {
    try {
        co_await openInMailProgram(address, {}, failures);
        co_return true;
    } catch (const PlatformError &) {
        co_return false;
    }
}

class SystemOpener final : public Opener {
public:
    explicit SystemOpener(std::shared_ptr<DesktopFailures> failures) : failures(std::move(failures)) {}

    // Links come from web pages and messages; a "file:" among them would start what it points at.
    Task<bool> openLink(QUrl link) override {
        if (link.scheme() == "mailto") return openDraft(link, failures);
        return isWebPage(link) ? openPage(link) : refuse();
    }
    bool openFile(const QString &path) override {
        return QFileInfo::exists(path) && QDesktopServices::openUrl(QUrl::fromLocalFile(path));
    }
    Task<bool> showInFolder(QString path) override { return show(path); }

private:
    static Task<bool> refuse() { co_return false; }
    static Task<bool> show(QString path) {
        const QFileInfo file(path);
        if (!file.exists()) co_return false;
        try {
            co_await callSessionBus(
                showItems,
                {QStringList{QUrl::fromLocalFile(file.absoluteFilePath()).toString(QUrl::FullyEncoded)}, QString()});
            co_return true;
        } catch (const PlatformError &) {
            co_return QDesktopServices::openUrl(QUrl::fromLocalFile(file.absolutePath()));
        }
    }

    const std::shared_ptr<DesktopFailures> failures;
};

} // namespace

std::shared_ptr<Opener> systemOpener(Ref &ref) {
    return std::make_shared<SystemOpener>(ref.read(desktopFailuresProvider));
}

Task<bool> openOrTell(std::shared_ptr<Opener> opener, QUrl link, std::shared_ptr<DesktopFailures> failures) {
    if (co_await opener->openLink(link)) co_return true;
    if (link.scheme() == "mailto") Q_EMIT failures->told("Could not launch your default email client.");
    if (isWebPage(link)) Q_EMIT failures->told("No program on this computer opens web addresses.");
    co_return false;
}

void followLink(Scope &scope, const QUrl &link) {
    (void)openOrTell(scope.read(openerProvider), link, scope.read(desktopFailuresProvider));
}
