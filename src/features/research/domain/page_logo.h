#pragma once
#include <QString>

#include <optional>

// The picture of a page that looks most like its owner's logo, judged by its address, its name and its place.
std::optional<QString> extractLogoUrl(const QString &html, const QString &pageUrl);

bool isHighConfidenceProfile(const QString &address); // a large profile picture of the social network
