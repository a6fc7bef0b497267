#pragma once
// Web addresses are put together from percent-encoded texts, so that a "/" or a "+" inside a value stays in it:
//     webAddress(site, "/tours/" + segment(tourId) + query({{"name", name}, {"account_id", filled(accountId)}}))
#include <QByteArray>
#include <QString>
#include <QUrl>

#include <initializer_list>
#include <optional>

bool isWebPage(const QUrl &address); // over http or https, not a file of this machine

QUrl webAddress(const QUrl &base, const QByteArray &rest);

// One segment of a path, whatever the value is.
QByteArray segment(const QString &value);

// "?q=a%20b&limit=1"; absent values are left out.
struct QueryItem {
    const char *key;
    std::optional<QString> value;
};
QByteArray query(std::initializer_list<QueryItem> items);
inline std::optional<QString> filled(const QString &text) { return text.isEmpty() ? std::optional<QString>() : text; }
