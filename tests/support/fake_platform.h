#pragma once
// Stands in for everything of the machine that a test must not touch, and remembers what it was asked for:
//
//     Scope scope;
//     FakePlatform machine(scope);
//     ... a click on "View Page" ...
//     EXPECT_EQ(machine.opener->links, QList<QUrl>{page});
#include "core/platform/connectivity.h"
#include "core/platform/file_dialogs.h"
#include "core/platform/folders.h"
#include "core/platform/installation.h"
#include "core/platform/local_boxes.h"
#include "core/platform/notifications.h"
#include "core/platform/opener.h"
#include "core/platform/platform_error.h"
#include "core/platform/preferences.h"
#include "core/platform/printing.h"
#include "core/platform/secret_store.h"
#include "core/platform/sharing.h"
#include "core/platform/wake_lock.h"

#include <QTemporaryDir>

// What each of them can be told: to refuse its work, as the machine does.
struct MayFail {
    QString failure; // none while it is empty
    void work() const {
        if (!failure.isEmpty()) throw PlatformError(failure);
    }
};

struct FakeKeyValueStore : KeyValueStore, MayFail {
    explicit FakeKeyValueStore(JsonObject values = {}) : KeyValueStore(values), stored(values) {}
    JsonObject stored; // what would be in the file
    int writes = 0;

private:
    Task<> write(JsonObject values) override {
        work();
        stored = values;
        ++writes;
        co_return;
    }
};

struct FakeLocalBoxes : LocalBoxes {
    std::shared_ptr<KeyValueStore> make(const QString &) override { return std::make_shared<FakeKeyValueStore>(); }
};

struct FakeSecretStore : SecretStore, MayFail {
    QHash<QString, QString> secrets;

    Task<bool> isAvailable() override { co_return failure.isEmpty(); }
    Task<std::optional<QString>> read(QString key) override {
        work();
        co_return secrets.contains(key) ? std::optional(secrets[key]) : std::nullopt;
    }
    Task<> write(QString key, QString secret) override {
        work();
        secrets[key] = secret;
        co_return;
    }
    Task<> remove(QString key) override {
        work();
        secrets.remove(key);
        co_return;
    }
};

struct FakeConnectivity : Connectivity {
    Connections attached{Connection::Wifi};
    bool resolves = true, connects = true;
    bool slow = false; // leaves its answers to the test
    QList<Answer<bool>> open;
    QStringList asked; // "example.com", "9.9.9.9:53"

    void change(Connections connections) {
        attached = std::move(connections);
        Q_EMIT changed(attached);
    }
    Connections connections() const override { return attached; }
    Task<bool> canResolve(QString hostName, std::chrono::milliseconds) override { return answer(hostName, resolves); }
    Task<bool> canConnect(QString address, quint16 port, std::chrono::milliseconds) override {
        return answer(address + ":" + QString::number(port), connects);
    }

private:
    Task<bool> answer(const QString &question, bool result) {
        asked.append(question);
        const Answer<bool> answer;
        if (slow)
            open.append(answer);
        else
            answer.give(result);
        return answer.task();
    }
};

struct FakeFileDialogs : FileDialogs {
    QStringList chosen; // by the user in the next dialogs; none cancels them
    QList<SaveDialog> saves;
    QList<OpenDialog> opens;

    Task<std::optional<QString>> save(SaveDialog dialog) override {
        saves.append(dialog);
        co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
    }
    Task<std::optional<QString>> openOne(OpenDialog dialog) override {
        opens.append(dialog);
        co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
    }
    Task<QStringList> openSeveral(OpenDialog dialog) override {
        opens.append(dialog);
        co_return chosen;
    }
};

struct FakeOpener : Opener {
    bool works = true;
    QList<QUrl> links;
    QStringList files, shownInFolder;

    bool openLink(const QUrl &link) override {
        links.append(link);
        return works;
    }
    bool openFile(const QString &path) override {
        files.append(path);
        return works;
    }
    Task<bool> showInFolder(QString path) override {
        shownInFolder.append(path);
        co_return works;
    }
};

struct FakeNotifications : Notifications, MayFail {
    struct Scheduled {
        Notification notification;
        DateTime at;
        bool operator==(const Scheduled &) const = default;
    };
    bool started = false;
    QList<Notification> shown;
    std::map<int, Scheduled> scheduled; // by id

    Task<> start() override {
        work();
        started = true;
        co_return;
    }
    Task<> show(Notification notification) override {
        work();
        shown.append(notification);
        co_return;
    }
    Task<> schedule(Notification notification, DateTime at) override {
        work();
        scheduled[notification.id] = {notification, at};
        co_return;
    }
    Task<> cancel(int id) override {
        work();
        scheduled.erase(id);
        shown.removeIf([id](const Notification &each) { return each.id == id; });
        co_return;
    }
    Task<> cancelAll() override {
        work();
        scheduled.clear();
        shown.clear();
        co_return;
    }
};

struct FakePrinting : Printing, MayFail {
    struct Job {
        QString name;
        QByteArray pdf;
    };
    bool accepted = true; // by the user in the print dialog
    QList<Job> jobs;

    Task<bool> print(QString jobName, QByteArray pdf) override {
        work();
        if (accepted) jobs.append({jobName, pdf});
        co_return accepted;
    }
};

struct FakeSharing : Sharing, MayFail {
    QList<Share> shares;

    Task<> share(Share what) override {
        work();
        shares.append(what);
        co_return;
    }
};

struct FakeWakeLock : WakeLock, MayFail {
    bool on = false;
    int timesOn = 0;

    Task<> turnOn(QString) override {
        work();
        timesOn += !std::exchange(on, true);
        co_return;
    }
    Task<> turnOff() override {
        work();
        on = false;
        co_return;
    }
};

class FakePlatform {
public:
    explicit FakePlatform(Scope &scope) {
        scope.provide(foldersProvider, folders);
        scope.provide(installationProvider, installation);
        scope.provide(preferencesProvider, preferences);
        scope.provide(localBoxesProvider, boxes);
        scope.provide(secretStoreProvider, secrets);
        scope.provide(platformConnectivityProvider, connectivity);
        scope.provide(fileDialogsProvider, fileDialogs);
        scope.provide(openerProvider, opener);
        scope.provide(notificationsProvider, notifications);
        scope.provide(printingProvider, printing);
        scope.provide(sharingProvider, sharing);
        scope.provide(wakeLockProvider, wakeLock);
    }

private:
    const QTemporaryDir disk;

public:
    const Folders folders{disk.filePath("documents"), disk.filePath("temporary"), disk.filePath("data")};
    const Installation installation = readInstallation([](const char *name) {
        return qstrcmp(name, "VELQUARIN_SITE") == 0 ? QString("https://velquarin.example") : QString();
    });
    const std::shared_ptr<FakeKeyValueStore> preferences = std::make_shared<FakeKeyValueStore>();
    const std::shared_ptr<FakeLocalBoxes> boxes = std::make_shared<FakeLocalBoxes>();
    const std::shared_ptr<FakeSecretStore> secrets = std::make_shared<FakeSecretStore>();
    const std::shared_ptr<FakeConnectivity> connectivity = std::make_shared<FakeConnectivity>();
    const std::shared_ptr<FakeFileDialogs> fileDialogs = std::make_shared<FakeFileDialogs>();
    const std::shared_ptr<FakeOpener> opener = std::make_shared<FakeOpener>();
    const std::shared_ptr<FakeNotifications> notifications = std::make_shared<FakeNotifications>();
    const std::shared_ptr<FakePrinting> printing = std::make_shared<FakePrinting>();
    const std::shared_ptr<FakeSharing> sharing = std::make_shared<FakeSharing>();
    const std::shared_ptr<FakeWakeLock> wakeLock = std::make_shared<FakeWakeLock>();
};
