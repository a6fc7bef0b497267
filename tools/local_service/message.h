#pragma once
// What arrives at the service and what leaves it.
#include "core/values/json.h"

#include <QByteArray>
#include <QList>
#include <QStringList>

namespace local_service {

struct Request {
    QByteArray method; // "POST"
    QByteArray target; // "/wp-json/velquarin/v1/tours?account_id=7", percent-encoded as it came
    QList<std::pair<QByteArray, QByteArray>> headers;
    QByteArray body;
    QString route;     // the route it met, "POST tours"; empty when there is none
    QStringList parts; // what stood in the {} of the route's path, decoded

    QByteArray header(const QByteArray &name) const; // empty when absent
    QString address() const;                         // with the host that was asked for
    QString query(const QString &key) const;         // decoded, empty when absent
    Json json() const { return Json::parse(QByteArrayView(body)).value_or(Json()); }
};

struct Reply {
    int status = 200;
    QByteArray body;
    QByteArray type = "application/json; charset=UTF-8";
    QByteArray location; // where a redirect leads

    Reply() = default;
    Reply(const Json &json, int status = 200) : status(status), body(json.toUtf8()) {}
    Reply(const JsonObject &object, int status = 200) : Reply(Json(object), status) {}
    Reply(QByteArray content, QByteArray type, int status = 200)
        : status(status), body(std::move(content)), type(std::move(type)) {}
};

// {"code": ..., "message": ..., "data": {"status": ...}}, the form of every refusal of the web service.
Reply refusal(int status, const QString &code, const QString &message);
Reply notFound(const QString &thing); // "tour"
Reply forbidden();                    // the user is known and may not do this

} // namespace local_service
