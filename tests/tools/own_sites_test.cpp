// The sites that people made.
#include "local_service/web/web_presence.h"
#include "local_service/web/web_world.h"

#include "core/values/html_document.h"

#include <QUrl>
#include <gtest/gtest.h>

using namespace local_service;

namespace {

// What there is to read, with a line for each paragraph, a mark before headings, and each address written out.
QString textOf(QString html) {
    static const QRegularExpression hidden("<(script|title).*?</\\1>|<!--.*?-->",
                                           QRegularExpression::DotMatchesEverythingOption),
        heading("<h\\d[^>]*>"), line("</?(?:p|li|tr|td|br|h\\d|div|footer)\\b[^>]*>"), at(" \\(at\\) "),
        dot(" \\(dot\\) "), tag("<[^>]+>");
    html = html.remove(hidden).simplified().replace(heading, "\n# ").replace(line, "\n").remove(tag);
    return html.replace(at, "@").replace(dot, ".").replace("&amp;", "&");
}

struct ReadSite {
    QString text; // of all pages that its links lead to
    QStringList emails;
};

ReadSite read(const ListedVenue &venue) {
    ReadSite site;
    QStringList addresses{venue.website + '/'};
    for (qsizetype i = 0; i < addresses.size(); ++i) {
        const QUrl page(addresses[i]);
        const Reply reply = visitWebSite({.address = addresses[i]});
        EXPECT_EQ(reply.status, 200) << addresses[i];
        const QString html = QString::fromUtf8(reply.body);
        site.text += '[' + page.path() + "]\n" + textOf(html) + '\n';
        for (const HtmlElement &link : HtmlDocument(html).select("a[href]")) {
            const QString target = link.attribute("href"), address = page.resolved(QUrl(target)).toString();
            if (target != "#" && address.startsWith(venue.website) && !addresses.contains(address))
                addresses << address;
        }
    }
    for (const auto &match : QRegularExpression("[\\w.+-]+@[\\w.-]+\\w").globalMatch(site.text))
        site.emails << match.captured();
    site.emails.removeDuplicates();
    return site;
}

} // namespace

TEST(OwnSitesTest, TheRightAddressStandsAmongOthers) {
    int withoutAddress = 0;
    for (const ListedVenue *venue : venuesWithOwnSites()) {
        const QString right = presenceOf(*venue).email;
        const QStringList emails = read(*venue).emails;
        EXPECT_GT(emails.size(), 1) << venue->name;
        EXPECT_TRUE(right.isEmpty() || emails.contains(right)) << right;
        EXPECT_TRUE(venue->email.isEmpty()) << "the directory would answer before anybody looks";
        withoutAddress += right.isEmpty();
    }
    EXPECT_EQ(venuesWithOwnSites().size(), 12);
    EXPECT_EQ(withoutAddress, 2);
}
