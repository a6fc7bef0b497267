#pragma once
// Two programs at a time would overwrite each other's tours. So a second one that is started on the same data shows the
// window of the first and ends.
#include <QLocalServer>
#include <QLockFile>

class QWidget;
struct Folders;

class RunningInstance {
public:
    explicit RunningInstance(const Folders &folders);
    bool isOnly();                                  // else the window of the other one is in front now,
    bool isOtherSilent() const { return isSilent; } // unless it hangs or belongs to another session of this user
    void showWhenAsked(QWidget *window);

private:
    bool showOther() const;
    const QString address;
    QLockFile lock;
    QLocalServer server;
    bool isSilent = false;
};
