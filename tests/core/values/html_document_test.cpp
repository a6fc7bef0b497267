#include "core/values/html_document.h"

#include <gtest/gtest.h>

namespace {

QStringList textsOf(const QList<HtmlElement> &elements) {
    QStringList texts;
    for (const HtmlElement &element : elements) texts.append(element.text().simplified());
    return texts;
}

const char *const listing = R"(<!doctype html><title>Gigs</title>
    <nav><a href="/venues/1">Menu</a></nav>
    <div id=listing class="event-listings  wide"><ul class=events>
        <li title="1 May" class="date-element"><b>One<li title="2 May"><p>Two &amp; <a href="/venues/22-hall">Hall</A>
        <li>Three <a class="venue-link" href='https://example.org/?page=3'>caf&eacute;</a></ul></div>
    <svg><image xlink:href="/logo.svg"/></svg><venue-card data-id="7">Card</venue-card>
    <script type="application/ld+json">{"a": "<b>"}</script>)";

} // namespace

TEST(HtmlDocument, SelectsAsABrowserDoes) {
    const HtmlDocument page{QString(listing)};
    const std::pair<const char *, QStringList> cases[] = {
        {"li[title]", {"One", "Two & Hall"}},
        {"LI a", {"Hall", "café"}},
        {"#listing.wide ul.events a[href*=\"/venues/\"]", {"Hall"}},
        {"a[href^=\"/venues/\"]", {"Menu", "Hall"}},
        {"a[href$=\"page=3\"], nav *", {"Menu", "café"}},
        {"[title=\"2 May\"] p", {"Two & Hall"}},
        {".date-element b", {"One"}},
        {".event", {}},
        {"a[href*=\"\"]", {}},
        {"script[type=\"application/ld+json\"]", {"{\"a\": \"<b>\"}"}},
        {"venue-card[data-id]", {"Card"}},
        {"ul nav", {}},
        {"div ul ul", {}},
    };
    for (const auto &[selector, texts] : cases) EXPECT_EQ(textsOf(page.select(selector)), texts) << selector;
    EXPECT_EQ(page.first("svg image").attribute("xlink:href"), "/logo.svg");
    EXPECT_TRUE(page.first("svg image").attribute("href").isNull());
}

TEST(HtmlDocument, ReadsAsItsReaderSeesIt) {
    const HtmlDocument page(
        "<style>p {}</style><h2>Play <i>here</i></h2><table><tr><td>Sam\nHill<td>jo<span>@</span>club.site"
        "</table>Write to <a href='mailto:jo%40club.site?subject=Hi'>Jo</a>, or "
        "<a href=tel:0113>0113</a><a href='MAILTO:sam@club.site'>Sam@club.site</a>.<br>ann<img src=at.gif "
        "alt='(at)'>club.site<div></div>");
    EXPECT_EQ(page.first("body").shownLines(), "# Play here\nSam Hill\njo@club.site\nWrite to Jo <jo@club.site> , or "
                                               "0113 Sam@club.site .\nann(at)club.site");
    EXPECT_EQ(HtmlElement().shownLines(), "");
    const QString endless(100'000, '@'); // would keep its reader busy for days
    EXPECT_EQ(HtmlDocument("a@b.c &lt;" + endless + "&gt;").first("body").shownLines(), "a@b.c <" + endless + '>');
}

TEST(HtmlDocument, WalksAroundAnElement) {
    HtmlElement second;
    {
        const HtmlDocument page{QString(listing)};
        second = page.first("li[title=\"2 May\"]");
    } // an element outlives its document
    EXPECT_EQ(second.name(), "li");
    EXPECT_EQ(second.previous().attribute("class"), "date-element");
    EXPECT_FALSE(second.previous().previous());
    EXPECT_EQ(second.parent().name(), "ul");
    EXPECT_EQ(second.parent().parent().parent().parent().name(), "html");
    EXPECT_FALSE(second.parent().parent().parent().parent().parent());
}

TEST(HtmlDocument, NothingIsAskedOfWhatIsMissing) {
    const HtmlElement none = HtmlDocument(QString()).first("h1");
    EXPECT_FALSE(none);
    EXPECT_FALSE(none.parent() || none.previous() || none.first("a"));
    EXPECT_TRUE(none.text().isEmpty() && none.name().isEmpty() && none.attribute("id").isNull());
    EXPECT_FALSE(HtmlDocument("<p id>").first("p").attribute("id").isNull());
}

TEST(HtmlDocument, RefusesSelectorsThatItDoesNotKnow) {
    for (const char *selector : {"", "a,", "ul > li", "a:hover", "[href", "[href=x]", "a..b", "[=\"x\"]", "a[b=\"c]"})
        EXPECT_THROW(HtmlDocument("<a>").select(selector), std::invalid_argument) << selector;
}

TEST(HtmlDocument, IsEmptyWhenAPageCostsTooMuch) {
    QString repeated; // each paragraph opens all elements before it again
    for (int i = 0; i < 100'000; ++i) repeated += QString("<p><b a=%1>x").arg(i);
    const std::pair<const char *, QString> pages[] = {
        {"deep", QString("<div>").repeated(300'000)},
        {"repeated", repeated},
        {"long", "<p>" + QString(5'000'000, 'x')},
    };
    for (const auto &[name, html] : pages) EXPECT_FALSE(HtmlDocument(html).first("p, div")) << name;
}
