#include "features/mail/domain/compose_address.h"

#include "core/http/web_address.h"
#include "core/utils/validators.h"
#include "features/shared/domain/delta_text.h"

QString problemWithRecipient(const EmailDraft &draft) {
    if (draft.recipient.isEmpty()) return "There is no email address.";
    return isValidEmail(draft.recipient) ? QString() : '"' + draft.recipient + "\" isn't an email address.";
}

QUrl composeAddress(const QString &provider, const EmailDraft &draft, const Installation &installation) {
    const auto &[to, subject, body, tourId, key] = draft;
    const QString text = stripHtml(body);
    if (provider == defaultAppProvider)
        return QUrl::fromEncoded("mailto:" + QUrl::toPercentEncoding(to, "@") +
                                 query({{"subject", subject}, {"body", text}}));
    if (provider == gmailProvider)
        return webAddress(installation.gmail.mailbox,
                          "/mail/" + query({{"view", "cm"}, {"fs", "1"}, {"to", to}, {"su", subject}, {"body", text}}));
    const QByteArray filledIn = query({{"to", to}, {"subject", subject}, {"body", text}});
    if (provider == outlookProvider)
        return webAddress(installation.outlook.mailbox, "/mail/0/deeplink/compose" + filledIn);
    if (provider != yahooProvider) return {};
    QUrl composer = installation.yahoo.mailbox;
    composer.setHost("compose." + composer.host());
    return webAddress(composer, "/" + filledIn);
}
