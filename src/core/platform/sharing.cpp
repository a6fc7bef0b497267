#include "core/platform/sharing.h"

#include "core/platform/mail_program.h"

namespace {

// This desktop has no share sheet: the user's mail program opens a new message with all of it.
class MailSharing final : public Sharing {
public:
    explicit MailSharing(std::shared_ptr<DesktopFailures> failures) : failures(std::move(failures)) {}
    Task<> share(Share what) override {
        QStringList arguments{"--utf8"};
        if (!what.recipient.isEmpty()) arguments << "--to" << what.recipient; // it takes no empty ones
        if (!what.subject.isEmpty()) arguments << "--subject" << what.subject;
        if (!what.text.isEmpty()) arguments << "--body" << what.text;
        for (const QString &file : what.files) arguments << "--attach" << file;
        return openInMailProgram("xdg-email", arguments, failures);
    }

private:
    const std::shared_ptr<DesktopFailures> failures;
};

} // namespace

std::shared_ptr<Sharing> systemSharing(Ref &ref) {
    return std::make_shared<MailSharing>(ref.read(desktopFailuresProvider));
}
