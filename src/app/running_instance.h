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
    // Else the window of the other one is in front now, for which it may need this program's activation token.
    bool isOnly(const QByteArray &activationToken = {});
    const QString &problem() const { return whyUnseen; } // why the user doesn't see that window; mostly none
    void showWhenAsked(QWidget *window);

private:
    bool showOther(const QByteArray &activationToken);
    const QString address;
    QLockFile lock;
    QLocalServer server;
    QString whyUnseen;
};
