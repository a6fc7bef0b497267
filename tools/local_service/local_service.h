#pragma once
// The web service as development and tests need it: it keeps accounts, tours and settings, and answers late, wrongly or
// not at all when told to. In a test: LocalService service; service.start(); then point the client at
// service.address().
#include "local_service/fault.h"
#include "local_service/folder.h"
#include "local_service/message.h"
#include "local_service/state.h"

#include <QMap>
#include <QPointer>

class QTcpSocket;

namespace local_service {

class LocalService {
public:
    enum class Data { Sample, Empty };
    explicit LocalService(Data data = Data::Sample); // sample data lies there from the first start on
    explicit LocalService(const QString &folder);    // keeps its state there; begins with sample data
    ~LocalService();

    void start(quint16 port = 0); // or at a free one when that is taken; after stop() at the same again
    void stop();                  // vanishes: connections break, new ones are refused
    QString address() const;      // "http://127.0.0.1:41873"

    State state; // what it keeps, free to be read and changed

    // Routes are named as in routes.cpp: "POST tours", "GET tours/{}"; "*" is every route.
    void fail(const QString &route, const Fault &fault);
    void heal();    // no more faults; what is held is let go
    void release(); // lets go the answers that are held now
    int held() const { return int(waiting.size()); }

    QList<Request> requests(const QString &route = {}) const; // in the order in which they came
    void forgetRequests() { received.clear(); }

private:
    struct Answer {
        Reply reply;
        Fault fault;
        QPointer<QTcpSocket> socket;
        std::optional<Request> open = {}; // not carried out yet
    };

    void receive(Request request, QTcpSocket *socket);
    Reply control(const Request &request);
    Reply replyTo(const Request &request, const struct Route *route);
    Reply carryOut(const Request &request, const struct Route *route);
    Fault takeFault(const QString &route);
    void deliver(const Answer &answer);

    Data wanted;
    std::optional<Folder> folder;
    QObject timers;
    std::unique_ptr<class HttpServer> server;
    quint16 port = 0;
    QMap<QString, Fault> faults;
    QList<Request> received;
    QList<Answer> waiting;
};

} // namespace local_service
