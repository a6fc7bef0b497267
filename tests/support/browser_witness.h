#pragma once
// Which processes of a browser still run.
#include "core/browser/browser_process.h"
#include "core/platform/shared_temporary_folder.h"

#include <QDir>
#include <QFile>
#include <QSet>

#include <unistd.h>

// Root can't start one with a sandbox.
inline BrowserProgram browserOfThisMachine() {
    return {.path = findBrowser(), .hasSandbox = getuid() != 0, .folder = sharedTemporaryFolder()};
}

class BrowserWitness {
public:
    // Sees those that a program has started by now; they can be counted when it is gone.
    explicit BrowserWitness(qint64 owner) {
        const QByteArray profile = "/browser-" + QByteArray::number(owner) + '-';
        for (const Process &process : all())
            if (process.command.contains(profile)) groups.insert(process.group);
    }
    QList<qint64> processes() const { // that run now
        QList<qint64> found;
        for (const Process &process : all())
            if (groups.contains(process.group) && process.state != "Z") found.append(process.id);
        return found;
    }
    qsizetype running() const { return processes().size(); }

private:
    struct Process {
        qint64 id;
        QByteArray state, group, command;
    };
    static QList<Process> all() {
        QList<Process> found;
        for (const QString &id : QDir("/proc").entryList(QDir::Dirs)) {
            const QByteArray numbers = read(id, "stat");
            const auto fields = numbers.mid(numbers.lastIndexOf(')') + 2).split(' ');
            if (fields.size() > 3) found.append({id.toLongLong(), fields[0], fields[2], read(id, "cmdline")});
        }
        return found;
    }
    static QByteArray read(const QString &id, const char *what) {
        QFile file("/proc/" + id + '/' + what);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    QSet<QByteArray> groups;
};
