#include "features/shared/domain/link_address.h"

#include <QRegularExpression>
#include <QUrl>

bool isSafeLink(const QString &address) {
    static const QStringList schemes{"", "http", "https", "mailto", "tel", "sms"};
    return !address.isEmpty() && schemes.contains(QUrl(address).scheme().toLower());
}

QString linkAddress(const QString &entry) {
    static const QRegularExpression mailbox("^[^\\s:/@]+@[^\\s:/@]+\\.[^\\s:/@]+$"),
        site("^[^\\s:/@]+\\.[^\\s:/@.]{2,}(?:[:/?#]\\S*)?$");
    const QString address = entry.trimmed();
    if (mailbox.match(address).hasMatch()) return "mailto:" + address;
    return site.match(address).hasMatch() ? "https://" + address : address;
}
