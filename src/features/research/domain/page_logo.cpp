#include "features/research/domain/page_logo.h"

#include "core/values/html_document.h"
#include "features/research/domain/page_text.h"
#include "features/research/domain/social_sites.h"

namespace {

constexpr auto profilePictures = "/t39.30808-1/";
constexpr qsizetype largestInline = 16 * 1024; // a logo goes along with every change of its tour

constexpr qsizetype mostPictures = 300; // a page made to keep its reader busy has half a million

bool holdsAny(const QString &text, std::initializer_list<const char *> words) {
    return std::ranges::any_of(words, [&text](const char *word) { return text.contains(QLatin1String(word)); });
}

bool isOfTheNetwork(const QString &lower) { // its own sign, whoever the page belongs to
    return holdsAny(lower, {"facebook.com/icon.svg", "static.xx.fbcdn.net/rsrc.php"});
}

int scoreOfShareImage(const QString &address, bool isFacebook) {
    int score = address.contains("logo", Qt::CaseInsensitive) ? 150 : 50;
    if (isFacebook && address.contains("scontent") && holdsAny(address, {"/p/", "/posts/", "cover"})) score -= 500;
    if (isFacebook && holdsAny(address, {"profile", "avatar"})) score += 200;
    return score;
}

// Of the social network's picture service.
int scoreOfPhoto(const QString &lower) {
    if (!lower.contains("scontent") || !lower.contains(facebookPictures)) return 0;
    int score = lower.contains(profilePictures) ? 700 : 100;
    if (lower.contains("/t39.30808-6/")) score -= 500;
    if (holdsAny(lower, {"/p/", "/posts/"})) score -= 200;
    if (holdsAny(lower, {"s480x480", "s960x960", "_n.jpg"})) score += 150;
    return score;
}

int scoreOfPlace(const HtmlElement &image, bool isFacebook) {
    bool isInHeader = false, isDrawn = false;
    for (HtmlElement each = image.parent(); each; each = each.parent()) {
        const QString name = each.name();
        const QString names = each.attribute("class").toLower() + " " + each.attribute("id").toLower();
        isInHeader |= name == "nav" || name == "header" || holdsAny(names, {"nav", "header", "brand"});
        isDrawn |= name == "g" || name == "svg";
    }
    return (isInHeader ? 150 : 0) + (isFacebook && isDrawn ? 300 : 0);
}

int scoreOfImage(const HtmlElement &image, const QString &address, bool isFacebook) {
    const QString lower = address.toLower();
    const bool isInline = address.startsWith("data:image/");
    int score = scoreOfPhoto(lower) + scoreOfPlace(image, isFacebook);
    if (lower.contains("/icons/") || isOfTheNetwork(lower)) score -= 1000;
    if (holdsAny(lower, {"spacer", "pixel", "/track", "beacon", "adserver", "favicon"})) score -= 500;
    if (isInline && address.size() < 1000) score -= 500;
    if (lower.contains("logo")) score += 100;
    if (image.attribute("alt").contains("logo", Qt::CaseInsensitive)) score += 50;
    if ((image.attribute("class") + " " + image.attribute("id")).contains("logo", Qt::CaseInsensitive)) score += 50;
    if (lower.endsWith(".svg")) score += 20;
    return score;
}

class BestPicture {
public:
    void offer(const QString &address, int score) {
        if (score <= best || (address.startsWith("data:") && address.size() > largestInline)) return;
        best = score;
        picture = address;
    }
    std::optional<QString> picture;

private:
    int best = 0;
};

QList<HtmlElement> picturesIn(const HtmlDocument &page, const char *selector) {
    return page.select(selector).mid(0, mostPictures);
}

} // namespace

std::optional<QString> extractLogoUrl(const QString &html, const QString &pageUrl) {
    const HtmlDocument page(html);
    const bool isFacebook = isFacebookUrl(pageUrl);
    const QString base = baseOf(page, pageUrl);
    BestPicture best;

    static const QRegularExpression profile = pagePattern("\"profile_picture\":\\s*\\{\\s*\"uri\":\\s*\"([^\"]+)\"");
    if (isFacebook)
        for (const auto &match : profile.globalMatch(html)) best.offer(match.captured(1).replace("\\/", "/"), 600);

    for (const HtmlElement &meta : picturesIn(page, "meta[property=\"og:image\"], meta[name=\"twitter:image\"]"))
        if (const QString address = meta.attribute("content"); !address.isEmpty())
            best.offer(resolveUrl(base, address), scoreOfShareImage(resolveUrl(base, address), isFacebook));

    for (const HtmlElement &image : picturesIn(page, "img, image")) {
        QString link;
        for (const char *name : {"src", "xlink:href", "href"})
            if (link.isNull()) link = image.attribute(name);
        if (link.isEmpty()) continue;
        const QString address = resolveUrl(base, link);
        best.offer(address, scoreOfImage(image, address, isFacebook));
    }

    for (const HtmlElement &icon : picturesIn(page, "link[rel*=\"icon\"]"))
        if (const QString link = icon.attribute("href"); !link.isEmpty() && !isOfTheNetwork(link.toLower()))
            best.offer(resolveUrl(base, link), link.contains("logo", Qt::CaseInsensitive) ? 60 : 10);
    return best.picture;
}

bool isHighConfidenceProfile(const QString &address) {
    const QString lower = address.toLower();
    return lower.contains(facebookPictures) && lower.contains(profilePictures);
}
