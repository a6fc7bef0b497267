#pragma once
#include <functional>

class QObject;
class QTcpServer;
class QTcpSocket;

// Whether a connection that this program took on 127.0.0.1 was made by a program of the same user. All others on the
// machine can reach the port as well.
bool isFromThisUser(const QTcpSocket &connection);

// Hands over each connection from this user, as long as the context lives. Those of other users end.
void takeFromThisUser(QTcpServer &server, QObject *context, std::function<void(QTcpSocket *connection)> take);
