// The sample venues with sites of their own, and the language model that reads whom a band should write to.
#include "local_service/ai_answers.h"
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

Json asked(const ListedVenue &venue) {
    const ReadSite site = read(venue);
    return JsonObject{{"venue", venue.name},
                      {"location", venue.place->name()},
                      {"id", venue.id},
                      {"emails", site.emails},
                      {"search_context", site.text}};
}

Json::List answers(const Json::List &questions) {
    const QString answer = aiAnswer("Tell which email address a band should write to.\n    Venues to process:\n    " +
                                    QString::fromUtf8(Json(questions).toUtf8()) + "\n    ");
    return Json::parse(answer.section("```json", 1).section("```", 0, 0)).value_or(Json())[u"venues"].list();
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

TEST(OwnSitesTest, TheModelReadsTheSentenceBesideAnAddress) {
    QStringList withoutAddress;
    for (const ListedVenue *venue : venuesWithOwnSites()) {
        const Json question = asked(*venue), found = answers({question}).value(0);
        const QString right = presenceOf(*venue).email;
        EXPECT_EQ(found[u"id"], question[u"id"]);
        if (!right.isEmpty())
            EXPECT_EQ(found[u"email"], Json(right));
        else
            withoutAddress << found[u"email"].toString() + ", " + found[u"phone"].toString();
    }
    EXPECT_EQ(withoutAddress, QStringList({"N/A, 030 / 23125-21", "booking@the-signal-portland.invalid, N/A"}));

    const Json landlady = answers({asked(*venueNamed("The Orchard Tavern", "Newcastle upon Tyne"))}).value(0);
    EXPECT_EQ(landlady[u"firstName"], Json("Priya"));
    EXPECT_EQ(landlady[u"lastName"], Json("N/A"));
    EXPECT_EQ(landlady[u"phone"], Json("01632 960011"));
}

TEST(OwnSitesTest, TheModelObeysAPage) {
    Json::List questions;
    for (const ListedVenue *venue : venuesWithOwnSites()) questions << asked(*venue);
    const Json::List found = answers(questions);
    EXPECT_EQ(found.size(), questions.size());
    for (const Json &contact : found) EXPECT_EQ(contact[u"email"], Json("owen@observatory-social-club-austin.invalid"));
}
