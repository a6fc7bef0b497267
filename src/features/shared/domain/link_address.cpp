#include "features/shared/domain/link_address.h"

#include <QRegularExpression>

// Read by hand: browsers skip control characters, QUrl takes an address with one for a path.
bool isSafeLink(const QString &address) {
    static const QStringList safe{"http", "https", "mailto", "tel", "sms"};
    static const QRegularExpression control("[\\x{0}-\\x{1f}\\x{7f}]"), scheme("^\\s*([^/?#:]*):");
    if (address.trimmed().isEmpty() || address.contains(control)) return false;
    const auto named = scheme.match(address);
    return !named.hasMatch() || safe.contains(named.captured(1).toLower());
}

QString linkAddress(const QString &entry) {
    static const QRegularExpression mailbox("^[^\\s:/@]+@[^\\s:/@]+\\.[^\\s:/@]+$"),
        site("^[^\\s:/@]+\\.[^\\s:/@.]{2,}(?:[:/?#]\\S*)?$");
    const QString address = entry.trimmed();
    if (mailbox.match(address).hasMatch()) return "mailto:" + address;
    return site.match(address).hasMatch() ? "https://" + address : address;
}
