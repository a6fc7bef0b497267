#pragma once
// Saves all tours of the signed-in user into one archive, and puts such an archive in their place.
#include "core/async/task.h"
#include "core/state/scope.h"

class TourTreeSwap;

class BackupService : public QObject {
public:
    explicit BackupService(Scope &scope) : scope(scope) {}

    Task<bool> createBackup();  // false: cancelled, nothing to save, or failed; the log says which
    Task<bool> restoreBackup(); // likewise; throws while nobody is signed in

private:
    Task<bool> save(QString archive, QString name);
    Task<> restore(QString userId, QString archive, TourTreeSwap swap);
    Scope &scope;
};

std::shared_ptr<BackupService> makeBackupService(Ref &ref);
inline constexpr Service<BackupService> backupServiceProvider{&makeBackupService};
