#pragma once
// Files that the application makes for other programs: what is shared or goes along with an e-mail. Each lies in a
// private folder of its own and so keeps its name, also beside others of the same name. A week later it is deleted.
#include "core/async/clock.h"
#include "core/platform/folders.h"

class OutgoingFiles {
public:
    OutgoingFiles(QString folder, std::shared_ptr<Clock> clock) : folder(std::move(folder)), clock(std::move(clock)) {}
    QString freePath(const QString &name) const;           // for who writes it himself; throws FileError
    Task<QString> write(QString name, QByteArray content); // its path; fails with FileError
    Task<> deleteOld();

private:
    const QString folder;
    const std::shared_ptr<Clock> clock;
};

std::shared_ptr<OutgoingFiles> makeOutgoingFiles(Ref &ref);
inline constexpr Service<OutgoingFiles> outgoingFilesProvider{&makeOutgoingFiles};
