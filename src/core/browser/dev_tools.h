#pragma once
// Commands to a running browser and its answers, as its remote-debugging protocol has them:
//     const Json tab = co_await tools->call("Target.createTarget", {{"url", "about:blank"}});
#include "core/async/task.h"
#include "core/browser/browser_process.h"
#include "core/values/json.h"

#include <QHash>

#include <chrono>

struct BrowserFailure : std::runtime_error {
    explicit BrowserFailure(const QString &what) : std::runtime_error(what.toStdString()) {}
};

struct BrowserSilence : BrowserFailure { // it may never answer again
    using BrowserFailure::BrowserFailure;
};

class DevTools : public QObject {
public:
    explicit DevTools(const BrowserProgram &program);
    ~DevTools() override; // closes the browser

    // In a session a command goes to one page. Throws BrowserFailure when the browser refuses or is gone, and
    // BrowserSilence when it hasn't answered within the limit.
    Task<Json> call(QString method, JsonObject parameters = {}, QString session = {},
                    std::chrono::milliseconds limit = std::chrono::seconds(30)); // on a busy machine
    bool isOver() const { return over; }

private:
    Task<> receive(QByteArray message);
    void answer(const Json &message);
    void hear(const QString &event, const Json &details, const QString &session);
    void tell(const QString &method, const JsonObject &parameters, const QString &session); // whatever it answers
    void countLoaded(const QString &session, qint64 bytes);
    void end();

    BrowserProcess *const process;
    QHash<qint64, Answer<Json>> open;
    QHash<QString, qint64> loaded; // bytes, by session
    qint64 last = 0;
    bool over = false;
};
