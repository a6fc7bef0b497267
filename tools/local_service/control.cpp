// The control address of the process, for whoever tries the application by hand:
//     curl -X PUT $service/control/faults -d '{"route": "POST tours", "status": 503, "times": 2}'
//     curl -X DELETE $service/control/faults
//     curl -X POST $service/control/release              lets go what {"held": true} holds
//     curl -X POST $service/control/expire-sessions      {"forGood": true} also refuses to renew them
//     curl -X POST $service/control/vanish -d '{"seconds": 20}'
//     curl $service/control/requests
#include "local_service/local_service.h"

#include <QTimer>

namespace local_service {

Reply LocalService::control(const Request &request) {
    const QByteArray order = request.method + ' ' + request.target.mid(9);
    const Json said = request.json();
    Reply done = JsonObject{{"success", true}};
    if (order == "PUT faults") {
        try {
            fail(said[u"route"].toString("*"), Fault::fromJson(said));
        } catch (const std::invalid_argument &mistake) {
            return refusal(404, "no_such_route", mistake.what());
        }
        return done;
    }
    if (order == "DELETE faults") {
        heal();
        return done;
    }
    if (order == "POST release") {
        release();
        return done;
    }
    if (order == "POST expire-sessions") {
        state.tokens.expire();
        if (said[u"forGood"].toBool()) state.tokens.forgetRefreshTokens();
        return done;
    }
    if (order == "POST vanish") {
        // After this answer has left.
        QTimer::singleShot(50, &timers, [this, seconds = std::max<qint64>(1, said[u"seconds"].toInteger(10))] {
            stop();
            QTimer::singleShot(std::chrono::seconds(seconds), &timers, [this] { start(); });
        });
        return done;
    }
    if (order != "GET requests") return refusal(404, "no_such_order", "The control address doesn't know this.");
    Json::List all;
    for (const auto &one : received)
        all << JsonObject{{"route", one.route},
                          {"method", QString::fromLatin1(one.method)},
                          {"target", QString::fromLatin1(one.target)},
                          {"body", QString::fromUtf8(one.body)}};
    return Json(all);
}

} // namespace local_service
