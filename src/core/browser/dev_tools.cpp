#include "core/browser/dev_tools.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"

#include <QTimer>

namespace {

constexpr qsizetype longToParse = 50'000;
constexpr qint64 mostToLoad = 20'000'000; // by one page; a frame from another site counts for itself

std::exception_ptr failure(const QString &why) { return std::make_exception_ptr(BrowserFailure(why)); }

} // namespace

DevTools::DevTools(const BrowserProgram &program) : process(new BrowserProcess(program)) {
    connect(process, &BrowserProcess::received, this, [this](const QByteArray &message) { (void)receive(message); });
    connect(process, &BrowserProcess::ended, this, &DevTools::end);
}

DevTools::~DevTools() {
    process->disconnect(this);
    process->close();
}

Task<Json> DevTools::call(QString method, JsonObject parameters, QString session, std::chrono::milliseconds limit) {
    if (over) throw BrowserFailure("The browser is gone");
    const qint64 id = ++last;
    JsonObject command{{"id", id}, {"method", method}, {"params", parameters}};
    if (!session.isEmpty()) command.set("sessionId", session);
    const Answer<Json> answer;
    open.insert(id, answer);
    process->send(Json(command).toUtf8());

    QTimer timer;
    timer.callOnTimeout([answer, method] {
        answer.fail(std::make_exception_ptr(BrowserSilence("The browser doesn't answer to " + method)));
    });
    timer.start(limit);
    const auto task = answer.task();
    co_await task.finish();
    open.remove(id);
    co_return co_await task;
}

Task<> DevTools::receive(QByteArray message) {
    const auto parse = [message] { return Json::parse(message).value_or(Json()); };
    answer(message.size() < longToParse ? parse() : co_await onWorker(parse));
}

void DevTools::answer(const Json &message) {
    if (const QString event = message[u"method"].toString(); !event.isEmpty())
        return hear(event, message[u"params"], message[u"sessionId"].toString());
    const auto caller = open.constFind(message[u"id"].toInteger());
    if (caller == open.cend()) return;
    const Answer<Json> answer = *caller;
    if (const Json &error = message[u"error"]; !error.isNull())
        answer.fail(failure(error[u"message"].toString("The browser refused")));
    else
        answer.give(message[u"result"]);
}

void DevTools::hear(const QString &event, const Json &details, const QString &session) {
    if (event == "Page.javascriptDialogOpening") { // the page would wait for ever
        tell("Page.handleJavaScriptDialog", {{"accept", false}}, session);
    } else if (event == "Target.attachedToTarget") {
        const QString opened = details[u"sessionId"].toString();
        tell("Network.enable", {{"maxTotalBufferSize", 0}, {"maxResourceBufferSize", 0}}, opened);
        tell("Target.setAutoAttach", {{"autoAttach", true}, {"waitForDebuggerOnStart", false}, {"flatten", true}},
             opened);
    } else if (event == "Network.dataReceived") {
        countLoaded(session, details[u"dataLength"].toInteger());
    } else if (event == "Target.detachedFromTarget") {
        loaded.remove(details[u"sessionId"].toString());
    }
}

// What a page has by then can be read.
void DevTools::countLoaded(const QString &session, qint64 bytes) {
    qint64 &all = loaded[session];
    const bool isNews = all <= mostToLoad;
    all += bytes;
    if (!isNews || all <= mostToLoad) return;
    debugPrint("[AgentService] The page is too large; loading stops.");
    tell("Network.emulateNetworkConditions",
         {{"offline", true}, {"latency", 0}, {"downloadThroughput", -1}, {"uploadThroughput", -1}}, session);
    tell("Page.stopLoading", {}, session);
    tell("Runtime.evaluate", {{"expression", "stop()"}}, session); // frames don't know the other one
}

void DevTools::tell(const QString &method, const JsonObject &parameters, const QString &session) {
    if (over) return;
    process->send(
        Json(JsonObject{{"id", ++last}, {"method", method}, {"params", parameters}, {"sessionId", session}}).toUtf8());
}

void DevTools::end() {
    over = true;
    for (const auto &answer : std::exchange(open, {})) answer.fail(failure("The browser is gone"));
}
