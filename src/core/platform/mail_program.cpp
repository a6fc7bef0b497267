#include "core/platform/mail_program.h"

#include "core/platform/platform_error.h"
#include "core/platform/run_program.h"

namespace {

// Asked first: for want of a mail program some desktops hand the link to a browser, which hands it back, without end.
Task<bool> isThere() {
    const QByteArray program =
        co_await runProgram({.name = "xdg-mime", .arguments = {"query", "default", "x-scheme-handler/mailto"}});
    co_return !program.trimmed().isEmpty();
}

} // namespace

Task<> openInMailProgram(QString tool, QStringList arguments, std::shared_ptr<DesktopFailures> failures) {
    const auto tell = [failures] {
        Q_EMIT failures->told("Your email program ended with an error, so please check your draft.");
    };
    try {
        if (co_await isThere()) {
            co_await runProgram(
                {.name = tool, .arguments = arguments, .settled = std::chrono::seconds(5), .failedLater = tell});
            co_return;
        }
    } catch (const PlatformError &) { // what the tool complains of contains the whole draft
    }
    throw PlatformError("no email program could be opened");
}
