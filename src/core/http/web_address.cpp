#include "core/http/web_address.h"

bool isWebPage(const QUrl &address) {
    return (address.scheme() == "http" || address.scheme() == "https") && !address.host().isEmpty();
}

QUrl webAddress(const QUrl &base, const QByteArray &rest) { return QUrl::fromEncoded(base.toEncoded() + rest); }

QByteArray segment(const QString &value) {
    auto encoded = QUrl::toPercentEncoding(value);
    // As a segment these would lead out of the path, also when they are encoded. Encoded twice they name nothing.
    if (encoded == "." || encoded == "..") return QByteArray(encoded).replace('.', "%252E");
    return encoded;
}

QByteArray query(std::initializer_list<QueryItem> items) {
    QByteArray text;
    for (const auto &[key, value] : items)
        if (value) text += (text.isEmpty() ? '?' : '&') + QByteArray(key) + '=' + QUrl::toPercentEncoding(*value);
    return text;
}
