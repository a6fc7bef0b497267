#include "local_service/local_service.h"

#include "local_service/http_server.h"
#include "local_service/routes.h"
#include "local_service/sample_accounts.h"

#include <QTcpSocket>
#include <QTimer>

#ifdef Q_OS_UNIX
#include <sys/socket.h>
#endif

namespace local_service {

namespace {

QByteArray reasonOf(int status) { return status < 300 ? "OK" : status < 400 ? "Redirect" : "Refused"; }

// Closes so that the other side sees a reset, not an orderly end.
void reset(QTcpSocket *socket) {
#ifdef Q_OS_UNIX
    const linger atOnce{.l_onoff = 1, .l_linger = 0};
    setsockopt(int(socket->socketDescriptor()), SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
#endif
    socket->abort();
}

Reply htmlPage(int status) {
    return {"<!DOCTYPE html><html><body><h1>The site is down for maintenance</h1></body></html>",
            "text/html; charset=UTF-8", status};
}

} // namespace

LocalService::LocalService(Data data) : wanted(data) {}
LocalService::LocalService(const QString &path) : wanted(Data::Sample), folder(path) {
    if (folder->read(state)) wanted = Data::Empty;
}
LocalService::~LocalService() = default;

void LocalService::start(quint16 atPort) {
    server = std::make_unique<HttpServer>(
        [this](Request request, QTcpSocket *socket) { receive(std::move(request), socket); });
    const bool listens = server->listen(QHostAddress::LocalHost, atPort ? atPort : port) ||
                         (atPort && server->listen(QHostAddress::LocalHost)); // somebody else has that one
    if (!listens) throw std::runtime_error("The local web service can't listen at any port.");
    port = server->serverPort();
    if (std::exchange(wanted, Data::Empty) == Data::Sample) addSampleAccounts(state, QDate::currentDate(), address());
}

void LocalService::stop() {
    waiting.clear();
    server.reset();
}

QString LocalService::address() const { return "http://127.0.0.1:" + QString::number(port); }

void LocalService::fail(const QString &route, const Fault &fault) {
    const bool known = route == "*" ||
                       std::any_of(routes().begin(), routes().end(), [&](const Route &r) { return r.name() == route; });
    if (!known) throw std::invalid_argument("the local service has no route " + route.toStdString());
    faults.insert(route, fault);
}

void LocalService::heal() {
    faults.clear();
    release();
}

void LocalService::release() {
    for (Answer answer : std::exchange(waiting, {})) {
        if (answer.open) answer.reply = carryOut(*answer.open, findRoute(*answer.open));
        deliver(answer);
    }
}

QList<Request> LocalService::requests(const QString &route) const {
    if (route.isEmpty()) return received;
    QList<Request> some = received;
    some.removeIf([&](const Request &request) { return request.route != route; });
    return some;
}

Fault LocalService::takeFault(const QString &route) {
    auto found = faults.find(route);
    if (found == faults.end()) found = faults.find("*");
    if (found == faults.end()) return {};
    const Fault fault = *found;
    if (found->times == 1)
        faults.erase(found);
    else if (found->times > 1)
        --found->times;
    return fault;
}

void LocalService::receive(Request request, QTcpSocket *socket) {
    if (request.target.startsWith("/control/")) return deliver({control(request), {}, socket});
    const auto *route = findRoute(request);
    received << request;
    const Fault fault = takeFault(request.route);
    if (fault.held && fault.late) return waiting.append({{}, fault, socket, request});
    Answer answer{{}, fault, socket};
    const bool refuses = fault.status != 0 || fault.noJson || fault.delivery != Fault::Whole;
    if (!refuses || fault.takesEffect || (fault.delivery == Fault::Half && fault.status == 0))
        answer.reply = carryOut(request, route);
    if (fault.status != 0)
        answer.reply = fault.body.isNull() ? refusal(fault.status, "service_fault", "The service could not do that.")
                                           : Reply(fault.body, fault.status);
    if (fault.noJson) answer.reply = htmlPage(fault.status ? fault.status : 200);

    if (fault.held)
        waiting << answer;
    else if (fault.delay.count() > 0)
        QTimer::singleShot(fault.delay, socket, [this, answer] { deliver(answer); });
    else
        deliver(answer);
}

Reply LocalService::carryOut(const Request &request, const Route *route) {
    Reply reply = replyTo(request, route);
    if (folder && request.method != "GET") folder->write(state);
    return reply;
}

Reply LocalService::replyTo(const Request &request, const Route *route) {
    if (!route) return refusal(404, "rest_no_route", "No route was found matching the URL and request method.");
    Call call{state, request, nullptr, address()};
    if (route->access == Access::Anyone) return route->answer(call);
    const QByteArray authorization = request.header("Authorization");
    if (!authorization.startsWith("Bearer "))
        return refusal(401, "rest_not_logged_in", "You are not currently logged in.");
    const auto id = state.tokens.accountOf(authorization.mid(7));
    if (id) call.user = state.account(*id);
    if (!call.user) return refusal(403, "jwt_auth_invalid_token", "Expired token");
    return route->answer(call);
}

void LocalService::deliver(const Answer &answer) {
    auto *socket = answer.socket.data();
    if (!socket || socket->state() != QAbstractSocket::ConnectedState) return;
    if (answer.fault.delivery == Fault::Reset) return reset(socket);
    const auto &[status, body, type, location] = answer.reply;
    socket->write("HTTP/1.1 " + QByteArray::number(status) + ' ' + reasonOf(status) + "\r\nContent-Type: " + type +
                  "\r\nContent-Length: " + QByteArray::number(body.size()) +
                  (location.isEmpty() ? "" : "\r\nLocation: " + location) + "\r\n\r\n");
    if (answer.fault.delivery == Fault::Whole) {
        socket->write(body);
        return;
    }
    socket->write(body.first(body.size() / 2));
    socket->disconnectFromHost();
}

} // namespace local_service
