#include "features/tours/domain/tour_landing_page.h"

#include <gtest/gtest.h>

namespace {

const QUrl page = landingPage(QUrl("https://velquarin.example/music"), "tour 7&8");

TEST(TourLandingPage, IsFoundByItsTour) {
    EXPECT_EQ(page.toString(QUrl::FullyEncoded), "https://velquarin.example/music/tour/?tour_id=tour%207%268");
}

TEST(TourLandingPage, AShowIsFoundByItsDay) {
    EXPECT_EQ(showPage(QUrl("https://a.example"), "tour_17", QDate(2026, 3, 5)).toString(QUrl::FullyEncoded),
              "https://a.example/show/?tour_id=tour_17&show_date=2026-03-05");
}

TEST(TourLandingPage, IsEmbeddedInTheChosenColors) {
    const auto sourceWith = [](const LandingPageColors &colors) {
        return embedCode(QUrl("https://a.example/tour/?tour_id=7"), colors).section('"', 1, 1);
    };
    const QString plain = "https://a.example/tour/?tour_id=7&embed=true";
    EXPECT_EQ(embedCode(QUrl("https://a.example/tour/?tour_id=7"), {}),
              "<iframe src=\"" + plain + R"(" width="100%" height="600" frameborder="0"></iframe>)");
    EXPECT_EQ(sourceWith({.background = "#000000", .text = {}, .artist = {}, .accent = "#FF0000"}),
              plain + "&bg=000000&accent=FF0000");
    EXPECT_EQ(sourceWith({.background = {}, .text = "a", .artist = "b", .accent = {}}), plain + "&text=a&artist=b");
    EXPECT_EQ(sourceWith({.background = "\"><script>", .text = {}, .artist = {}, .accent = {}}),
              plain + "&bg=%22%3E%3Cscript%3E"); // stays inside its attribute
}

TEST(TourLandingPage, IsHandedToOtherSitesWhole) {
    EXPECT_EQ(facebookPost(QUrl("https://f.example"), page).toString(QUrl::FullyEncoded),
              "https://f.example/sharer/sharer.php?u=https%3A%2F%2Fvelquarin.example%2Fmusic%2Ftour%2F%3Ftour_id%3D"
              "tour%25207%25268");
    EXPECT_EQ(twitterPost(QUrl("https://t.example"), QUrl("https://a.example/?b=c"), "Look & see!")
                  .toString(QUrl::FullyEncoded),
              "https://t.example/intent/tweet?url=https%3A%2F%2Fa.example%2F%3Fb%3Dc&text=Look%20%26%20see%21");
}

} // namespace
