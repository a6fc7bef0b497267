#include "core/browser/dev_tools.h"

#include "core/async/on_worker.h"

#include <QTimer>

namespace {

constexpr qsizetype longToParse = 50'000;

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
    if (message[u"method"] == Json("Page.javascriptDialogOpening")) // the page would wait for ever
        (void)call("Page.handleJavaScriptDialog", {{"accept", false}}, message[u"sessionId"].toString());
    const auto caller = open.constFind(message[u"id"].toInteger());
    if (caller == open.cend()) return;
    const Answer<Json> answer = *caller;
    if (const Json &error = message[u"error"]; !error.isNull())
        answer.fail(failure(error[u"message"].toString("The browser refused")));
    else
        answer.give(message[u"result"]);
}

void DevTools::end() {
    over = true;
    for (const auto &answer : std::exchange(open, {})) answer.fail(failure("The browser is gone"));
}
