#pragma once
// Reads HTTP requests and hands each one on with its connection, where the answer is to be written: at once, later, in
// part or never.
#include "local_service/message.h"

#include <QTcpServer>

namespace local_service {

class HttpServer : public QTcpServer {
public:
    using Taker = std::function<void(Request request, QTcpSocket *socket)>;
    explicit HttpServer(Taker take);

private:
    struct Arriving {
        Request request;
        bool hasHead = false;
    };
    // True when a request was whole and has been handed on.
    bool receive(QTcpSocket *socket, Arriving &arriving);

    Taker take;
};

} // namespace local_service
