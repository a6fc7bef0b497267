#pragma once
// Saves all tours of the signed-in user into one archive, and puts such an archive in their place.
#include "core/async/task.h"
#include "core/state/scope.h"

class TourTreeSwap;

struct Backup {
    bool isSaved = false; // else it was cancelled, there was nothing to save, or it failed; the log says which
    QStringList missing;  // names of tours that were never loaded here and can't be fetched now
    explicit operator bool() const { return isSaved; }
};

class BackupService : public QObject {
public:
    explicit BackupService(Scope &scope) : scope(scope) {}

    Task<Backup> createBackup(); // also of what was never loaded here, as long as the web service answers
    Task<bool> restoreBackup();  // false: cancelled or failed; throws while nobody is signed in
    const QString &whyFailed() const { return problem; } // the last of them; empty when it was cancelled

private:
    Task<> fetchNews(QString userId);
    Task<QStringList> fetchMissing(QString userId);
    Task<bool> save(QString archive, QString name);
    Task<> restore(QString userId, QString archive, TourTreeSwap swap);
    Scope &scope;
    QString problem;
};

std::shared_ptr<BackupService> makeBackupService(Ref &ref);
inline constexpr Service<BackupService> backupServiceProvider{&makeBackupService};
