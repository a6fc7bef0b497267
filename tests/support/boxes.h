#pragma once
// Machines with and without boxes for strangers' files.
#include "core/platform/boxed_program.h"
#include "support/run_loop.h"

#include <QDir>
#include <gtest/gtest.h>

inline bool canMakeBoxes() {
    static const bool can = [] {
        try {
            resultOf(runInBox({.command = {"true"}}));
            return true;
        } catch (const NoBox &) {
            return false;
        }
    }();
    return can;
}

class PathOnly { // the only folder with programs
public:
    explicit PathOnly(const QString &folder) { qputenv("PATH", folder.toLocal8Bit()); }
    ~PathOnly() { qputenv("PATH", before); }
    PathOnly(const PathOnly &) = delete;
    PathOnly &operator=(const PathOnly &) = delete;

private:
    const QByteArray before = qgetenv("PATH");
};

// As systems do that let no user have a namespace of his own.
inline void refuseBoxes(const QString &folder) {
    QFile script(QDir(folder).filePath("bwrap"));
    ASSERT_TRUE(script.open(QIODevice::WriteOnly));
    script.write("#!/bin/sh\necho 'bwrap: No permissions to create a new namespace' >&2\nexit 1\n");
    script.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}
