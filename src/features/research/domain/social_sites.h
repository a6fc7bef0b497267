#pragma once
// Social networks, told by the host of an address.
#include <QString>

#include <optional>

class HtmlDocument;

inline constexpr QLatin1String facebookPictures("fbcdn.net"); // in the addresses of its picture service

bool liesOn(const QString &address, const char *domain); // also on a part of it: www.domain
bool isFacebookUrl(const QString &address);
bool isSocialUrl(const QString &address);
std::optional<QString> facebookLink(const HtmlDocument &page); // the first one
