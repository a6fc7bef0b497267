// KDE's key store is played here, on a session bus of the test's own; see support/with_desktop. It has a file of its
// own, for a process stays with the key store that it has once used.
#include "core/platform/platform_error.h"
#include "core/platform/secret_store.h"
#include "support/desktop_test.h"
#include "support/run_loop.h"

#include <QDBusConnection>

namespace {

class KWallet : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.kde.KWallet")
public:
    KWallet() {
        auto bus = QDBusConnection::sessionBus(); // the jobs' own: some of their questions wait for the answer
        EXPECT_TRUE(bus.registerObject("/modules/kwalletd5", this, QDBusConnection::ExportAllSlots));
        EXPECT_TRUE(bus.registerService("org.kde.kwalletd5"));
    }
    ~KWallet() override {
        auto bus = QDBusConnection::sessionBus();
        bus.unregisterService("org.kde.kwalletd5");
        bus.unregisterObject("/modules/kwalletd5");
    }
    bool isThere = false, isOpen = false, mayOpen = false;
    int questions = 0; // to its user

public Q_SLOTS:
    QString networkWallet() { return "kdewallet"; }
    QStringList wallets() { return isThere ? QStringList{"kdewallet"} : QStringList(); }
    int open(const QString &, qlonglong, const QString &) {
        if (isOpen) return 7;
        ++questions;
        if (!mayOpen) return -1;
        isThere = isOpen = true;
        return 7;
    }
    int entryType(int, const QString &, const QString &key, const QString &) { return entries.contains(key) ? 1 : 0; }
    QString readPassword(int, const QString &, const QString &key, const QString &) { return entries[key]; }
    int writePassword(int, const QString &, const QString &key, const QString &text, const QString &) {
        entries[key] = text;
        return 0;
    }
    int removeEntry(int, const QString &, const QString &key, const QString &) { return entries.remove(key) ? 0 : -3; }

private:
    QHash<QString, QString> entries;
};

class KWalletTest : public DesktopTest {
protected:
    void SetUp() override {
        DesktopTest::SetUp();
        qputenv("XDG_CURRENT_DESKTOP", "KDE");
        qputenv("KDE_SESSION_VERSION", "5");
        store = scope.read(secretStoreProvider);
    }
    Scope scope;
    std::shared_ptr<SecretStore> store;
};

TEST_F(KWalletTest, IsSetUpWhenThereIsSomethingToKeep) {
    KWallet wallet;
    wallet.mayOpen = true;
    EXPECT_TRUE(resultOf(store->isAvailable()));
    EXPECT_EQ(resultOf(store->read("authToken")), std::nullopt);
    resultOf(store->remove("authToken"));
    EXPECT_EQ(wallet.questions, 0) << "a first start and a sign-out";
    resultOf(store->write("authToken", "token 1"));
    EXPECT_EQ(resultOf(store->read("authToken")), "token 1");
    resultOf(store->remove("authToken"));
    EXPECT_EQ(resultOf(store->read("authToken")), std::nullopt);
    EXPECT_EQ(wallet.questions, 1);
}

TEST_F(KWalletTest, WhoeverLeavesItLockedIsAskedOnce) {
    KWallet wallet;
    wallet.isThere = true;
    EXPECT_THROW(resultOf(store->read("authToken")), StayedLocked);
    EXPECT_THROW(resultOf(store->write("authToken", "token 2")), StayedLocked);
    EXPECT_THROW(resultOf(store->remove("authToken")), StayedLocked)
        << "else a signed-out user is back after a restart";
    EXPECT_TRUE(resultOf(store->isAvailable()));
    EXPECT_EQ(wallet.questions, 1);
}

} // namespace

#include "kwallet_test.moc"
