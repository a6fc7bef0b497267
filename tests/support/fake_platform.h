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
#include "core/platform/preferences.h"
#include "core/platform/printing.h"
#include "core/platform/secret_store.h"
#include "core/platform/sharing.h"
#include "core/platform/wake_lock.h"

#include <QTemporaryDir>

// What each of them can be told: to refuse its work, as the machine does.
struct MayFail {
    QString failure; // none while it is empty
    void work() const;
};

struct FakeKeyValueStore : KeyValueStore, MayFail {
    explicit FakeKeyValueStore(JsonObject values = {});
    JsonObject stored; // what would be in the file
    int writes = 0;

private:
    Task<> write(JsonObject values) override;
};

struct FakeLocalBoxes : LocalBoxes {
    std::shared_ptr<KeyValueStore> make(const QString &) override;
};

struct FakeSecretStore : SecretStore, MayFail {
    QHash<QString, QString> secrets;

    Task<bool> isAvailable() override;
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString secret) override;
    Task<> remove(QString key) override;
};

struct FakeConnectivity : Connectivity {
    Connections attached{Connection::Wifi};
    bool resolves = true, connects = true;
    bool slow = false; // leaves its answers to the test
    QList<Answer<bool>> open;
    QStringList asked; // "example.com", "9.9.9.9:53"

    void change(Connections connections);
    Connections connections() const override;
    Task<bool> canResolve(QString hostName, std::chrono::milliseconds) override;
    Task<bool> canConnect(QString address, quint16 port, std::chrono::milliseconds) override;

private:
    Task<bool> answer(const QString &question, bool result);
};

struct FakeFileDialogs : FileDialogs {
    QStringList chosen; // by the user in the next dialogs; none cancels them
    QList<SaveDialog> saves;
    QList<OpenDialog> opens;

    Task<std::optional<QString>> save(SaveDialog dialog) override;
    Task<std::optional<QString>> openOne(OpenDialog dialog) override;
    Task<QStringList> openSeveral(OpenDialog dialog) override;
    Task<std::optional<QString>> chooseFolder(QString title) override;
};

struct FakeOpener : Opener {
    bool works = true;
    QList<QUrl> links;
    QStringList files, shownInFolder;

    Task<bool> openLink(QUrl link) override;
    bool openFile(const QString &path) override;
    Task<bool> showInFolder(QString path) override;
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

    Task<> start() override;
    Task<> show(Notification notification) override;
    Task<> schedule(Notification notification, DateTime at) override;
    Task<> cancel(int id) override;
    Task<> cancelAll() override;
};

struct FakePrinting : Printing, MayFail {
    struct Job {
        QString name;
        QByteArray pdf;
    };
    bool accepted = true; // by the user in the print dialog
    QList<Job> jobs;

    Task<bool> print(QString jobName, QByteArray pdf) override;
};

struct FakeSharing : Sharing, MayFail {
    QList<Share> shares;

    Task<> share(Share what) override;
};

struct FakeWakeLock : WakeLock, MayFail {
    bool on = false;
    int timesOn = 0;

    Task<> turnOn(QString) override;
    Task<> turnOff() override;
};

class FakePlatform {
public:
    explicit FakePlatform(Scope &scope);
    ~FakePlatform();

private:
    const QTemporaryDir disk;

public:
    const Folders folders;
    const Installation installation;
    const std::shared_ptr<FakeKeyValueStore> preferences;
    const std::shared_ptr<FakeLocalBoxes> boxes;
    const std::shared_ptr<FakeSecretStore> secrets;
    const std::shared_ptr<FakeConnectivity> connectivity;
    const std::shared_ptr<FakeFileDialogs> fileDialogs;
    const std::shared_ptr<FakeOpener> opener;
    const std::shared_ptr<FakeNotifications> notifications;
    const std::shared_ptr<FakePrinting> printing;
    const std::shared_ptr<FakeSharing> sharing;
    const std::shared_ptr<FakeWakeLock> wakeLock;
};
