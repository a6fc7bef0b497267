#pragma once
class QTcpServer;
class QTcpSocket;

// Whether a connection that this program took on 127.0.0.1 was made by a program of the same user. All others on the
// machine can reach the port as well.
bool isFromThisUser(const QTcpSocket &connection);

// The next one that waits, or none. Those of other users end.
QTcpSocket *nextFromThisUser(QTcpServer &server);
