#include "support/fake_platform.h"

#include "core/platform/platform_error.h"

void MayFail::work() const {
    if (!failure.isEmpty()) throw PlatformError(failure);
}

FakeKeyValueStore::FakeKeyValueStore(JsonObject values) : KeyValueStore(values), stored(values) {}

Task<> FakeKeyValueStore::write(JsonObject values) {
    work();
    stored = values;
    ++writes;
    co_return;
}

std::shared_ptr<KeyValueStore> FakeLocalBoxes::make(const QString &) { return std::make_shared<FakeKeyValueStore>(); }

Task<bool> FakeSecretStore::isAvailable() { co_return failure.isEmpty(); }

Task<std::optional<QString>> FakeSecretStore::read(QString key) {
    work();
    co_return secrets.contains(key) ? std::optional(secrets[key]) : std::nullopt;
}

Task<> FakeSecretStore::write(QString key, QString secret) {
    work();
    secrets[key] = secret;
    co_return;
}

Task<> FakeSecretStore::remove(QString key) {
    work();
    secrets.remove(key);
    co_return;
}

void FakeConnectivity::change(Connections connections) {
    attached = std::move(connections);
    Q_EMIT changed(attached);
}

Connections FakeConnectivity::connections() const { return attached; }

Task<bool> FakeConnectivity::canResolve(QString hostName, std::chrono::milliseconds) {
    return answer(hostName, resolves);
}

Task<bool> FakeConnectivity::canConnect(QString address, quint16 port, std::chrono::milliseconds) {
    return answer(address + ":" + QString::number(port), connects);
}

Task<bool> FakeConnectivity::answer(const QString &question, bool result) {
    asked.append(question);
    const Answer<bool> answer;
    if (slow)
        open.append(answer);
    else
        answer.give(result);
    return answer.task();
}

Task<std::optional<QString>> FakeFileDialogs::save(SaveDialog dialog) {
    saves.append(dialog);
    co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
}

Task<std::optional<QString>> FakeFileDialogs::openOne(OpenDialog dialog) {
    opens.append(dialog);
    co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
}

Task<QStringList> FakeFileDialogs::openSeveral(OpenDialog dialog) {
    opens.append(dialog);
    co_return chosen;
}

Task<std::optional<QString>> FakeFileDialogs::chooseFolder(QString) {
    co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
}

Task<bool> FakeOpener::openLink(QUrl link) {
    links.append(link);
    co_return works;
}

bool FakeOpener::openFile(const QString &path) {
    files.append(path);
    return works;
}

Task<bool> FakeOpener::showInFolder(QString path) {
    shownInFolder.append(path);
    co_return works;
}

Task<> FakeNotifications::start() {
    work();
    started = true;
    co_return;
}

Task<> FakeNotifications::show(Notification notification) {
    work();
    shown.append(notification);
    co_return;
}

Task<> FakeNotifications::schedule(Notification notification, DateTime at) {
    work();
    scheduled[notification.id] = {notification, at};
    co_return;
}

Task<> FakeNotifications::cancel(int id) {
    work();
    scheduled.erase(id);
    shown.removeIf([id](const Notification &each) { return each.id == id; });
    co_return;
}

Task<> FakeNotifications::cancelAll() {
    work();
    scheduled.clear();
    shown.clear();
    co_return;
}

Task<bool> FakePrinting::print(QString jobName, QByteArray pdf) {
    work();
    if (accepted) jobs.append({jobName, pdf});
    co_return accepted;
}

Task<> FakeSharing::share(Share what) {
    work();
    shares.append(what);
    co_return;
}

Task<> FakeWakeLock::turnOn(QString) {
    work();
    timesOn += !std::exchange(on, true);
    co_return;
}

Task<> FakeWakeLock::turnOff() {
    work();
    on = false;
    co_return;
}

FakePlatform::FakePlatform(Scope &scope)
    : folders{disk.filePath("documents"), disk.filePath("temporary"), disk.filePath("data"), disk.path()},
      installation(readInstallation([](const char *name) {
          return qstrcmp(name, "VELQUARIN_SITE") == 0 ? QString("https://velquarin.example") : QString();
      })),
      preferences(std::make_shared<FakeKeyValueStore>()),
      boxes(std::make_shared<FakeLocalBoxes>()),
      secrets(std::make_shared<FakeSecretStore>()),
      connectivity(std::make_shared<FakeConnectivity>()),
      fileDialogs(std::make_shared<FakeFileDialogs>()),
      opener(std::make_shared<FakeOpener>()),
      notifications(std::make_shared<FakeNotifications>()),
      printing(std::make_shared<FakePrinting>()),
      sharing(std::make_shared<FakeSharing>()),
      wakeLock(std::make_shared<FakeWakeLock>()) {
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

FakePlatform::~FakePlatform() = default;
