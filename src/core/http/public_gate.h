#pragma once
// The way on which pages of strangers are read: it leads to the internet, and never to this machine or its network. Else
// a page could send its reader on to the settings of the router, and what that answers would be taken for the page.
// Other users of the machine are refused: their connections would use up the files that this program may open.
//     chromium --proxy-server=socks5://127.0.0.1:41873
#include <QTcpServer>
#include <QUrl>

class PublicGate : public QObject {
public:
    // These are from the installation's own settings, and may lie anywhere.
    explicit PublicGate(const QList<QUrl> &ownSites);
    QUrl address() const;

private:
    QTcpServer server;
};
