#pragma once
// One running browser without a window, driven through a pipe that no other program can reach. It has a profile of its
// own that goes with it, and so do all processes it started, also when this program is killed.
#include <QObject>
#include <QUrl>

class QLocalSocket;
class QProcess;

struct BrowserProgram {
    QString path; // see findBrowser()
    bool hasSandbox = true;
    QUrl proxy = {};     // leads to all hosts
    QString folder = {}; // this user's alone; all that the browser writes lies there, and goes with it. Browsers don't
                         // start where its path is longer than some 35 letters
};

// The first Chromium or relative of it on the user's path; empty when there is none.
QString findBrowser();

class BrowserProcess : public QObject {
    Q_OBJECT
public:
    explicit BrowserProcess(const BrowserProgram &program);
    ~BrowserProcess() override; // waits until it is gone
    void send(const QByteArray &message);
    void close(); // at once; this object goes when it is gone

Q_SIGNALS:
    void received(const QByteArray &message);
    void ended(); // by itself, or it never began

private:
    void read();
    void kill();

    const QString profile;
    QProcess *const process;
    QLocalSocket *const pipe;
    qint64 group = 0; // of all its processes
    QByteArray unread;
};
