#pragma once
// The one table of what the service answers. Every handler is a plain function of the state and the request.
#include "local_service/message.h"
#include "local_service/state.h"

namespace local_service {

struct Call {
    State &state;
    const Request &request;
    Account *user = nullptr; // who signed the request; null on routes that are open to anyone
    QString address;         // of this service

    const QString &part(int i) const { return request.parts[i]; }
};

enum class Access { SignedIn, Anyone };

struct Route {
    const char *method;
    const char *path; // below /wp-json/velquarin/v1/ unless it begins with a slash
    Reply (*answer)(Call &call);
    Access access = Access::SignedIn;

    QString name() const { return QString::fromLatin1(method) + ' ' + path; }
};

const QList<Route> &routes();
// Fills in the request's route and parts. Null when nothing answers there.
const Route *findRoute(Request &request);

} // namespace local_service
