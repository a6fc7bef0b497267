#include "core/platform/opener.h"

#include "core/platform/platform_error.h"
#include "core/platform/session_bus.h"

#include <QDesktopServices>
#include <QFileInfo>

namespace {

constexpr BusMethod showItems{"org.freedesktop.FileManager1", "/org/freedesktop/FileManager1",
                              "org.freedesktop.FileManager1", "ShowItems"};

class SystemOpener final : public Opener {
public:
    bool openLink(const QUrl &link) override {
        // Links come from web pages and messages; a "file:" among them would start what it points at.
        static const QStringList allowed{"http", "https", "mailto"};
        return allowed.contains(link.scheme().toLower()) && QDesktopServices::openUrl(link);
    }
    bool openFile(const QString &path) override {
        return QFileInfo::exists(path) && QDesktopServices::openUrl(QUrl::fromLocalFile(path));
    }
    Task<bool> showInFolder(QString path) override { return show(path); }

private:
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
};

} // namespace

std::shared_ptr<Opener> systemOpener(Ref &) { return std::make_shared<SystemOpener>(); }
