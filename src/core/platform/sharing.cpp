#include "core/platform/sharing.h"

#include "core/http/web_address.h"
#include "core/platform/mail_program.h"

namespace {

// This desktop has no share sheet: the user's mail program opens a new message with all of it.
class MailSharing final : public Sharing {
public:
    explicit MailSharing(std::shared_ptr<DesktopFailures> failures) : failures(std::move(failures)) {}
    Task<> share(Share what) override {
        const QByteArray draft = "mailto:" + QUrl::toPercentEncoding(what.recipient, "@") +
                                 query({{"subject", filled(what.subject)}, {"body", filled(what.text)}});
        return openInMailProgram(QUrl::fromEncoded(draft), what.files, failures);
    }

private:
    const std::shared_ptr<DesktopFailures> failures;
};

} // namespace

std::shared_ptr<Sharing> systemSharing(Ref &ref) {
    return std::make_shared<MailSharing>(ref.read(desktopFailuresProvider));
}
