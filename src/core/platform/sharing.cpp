#include "core/platform/sharing.h"

#include "core/platform/run_program.h"

namespace {

// This desktop has no share sheet: the user's mail program opens a new message with all of it.
class MailSharing final : public Sharing {
public:
    Task<> share(Share what) override {
        QStringList arguments{"--utf8"};
        if (!what.recipient.isEmpty()) arguments << "--to" << what.recipient; // it takes no empty ones
        if (!what.subject.isEmpty()) arguments << "--subject" << what.subject;
        if (!what.text.isEmpty()) arguments << "--body" << what.text;
        for (const QString &file : what.files) arguments << "--attach" << file;
        // Some mail programs keep it running for as long as they are open.
        return runProgram({.name = "xdg-email", .arguments = arguments, .settled = std::chrono::seconds(5)});
    }
};

} // namespace

std::shared_ptr<Sharing> systemSharing(Ref &) { return std::make_shared<MailSharing>(); }
