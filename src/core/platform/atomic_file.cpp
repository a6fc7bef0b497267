#include "core/platform/atomic_file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <cstdio>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

void writeFileAtomically(const QString &path, const QByteArray &content) {
    const auto fail = [&path](const QString &why) { throw FileError(path + ": " + why); };
    if (!QDir().mkpath(QFileInfo(path).path())) fail("its folder can't be made");
    QFile file(path + ".tmp");
    if (!file.open(QIODevice::WriteOnly | QIODevice::Truncate)) fail(file.errorString());
    const auto giveUp = [&] {
        const QString why = file.errorString();
        file.remove();
        fail(why);
    };
    if (file.write(content) != content.size() || !file.flush()) giveUp();
#ifdef Q_OS_UNIX
    if (fsync(file.handle()) != 0) giveUp();
#endif
    file.close();
    if (std::rename(QFile::encodeName(file.fileName()).constData(), QFile::encodeName(path).constData()) != 0) giveUp();
}
