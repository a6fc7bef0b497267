#include "features/venues/widgets/venue_score_badge.h"

#include "support/screenshot.h"
#include "support/shown.h"

#include <QHelpEvent>
#include <QLabel>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

TEST(VenueScoreBadge, TheBandFollowsTheScoreBeforeItIsRounded) {
    constexpr ScoreBand green = bandOf(100), blue = bandOf(70), amber = bandOf(50), red = bandOf(0);
    for (const auto &[score, band] :
         {std::pair{80., green}, {79.9, blue}, {60., blue}, {59.99, amber}, {40., amber}, {39.99, red}})
        EXPECT_EQ(bandOf(score), band) << score;
}

TEST(VenueScoreBadge, ShowsAWholeNumberInRange) {
    InlineVenueScoreBadge badge(79.6);
    EXPECT_EQ(badge.accessibleName(), "Venue score: 80 of 100");
    badge.setScore(120);
    EXPECT_EQ(badge.accessibleName(), "Venue score: 100 of 100");
    badge.setScore(-5);
    EXPECT_EQ(badge.accessibleName(), "Venue score: 0 of 100");
}

TEST(VenueScoreBadge, TellsWhatItMeansWhileThePointerRestsOnIt) {
    QWidget window;
    window.resize(700, 400);
    QList<InlineVenueScoreBadge *> badges;
    for (const double score : {92., 71.4, 45., 12.}) {
        badges << new InlineVenueScoreBadge(score, &window);
        badges.last()->move(60 + 100 * int(badges.size()), 330);
        badges.last()->resize(badges.last()->sizeHint());
    }
    showActive(window);
    EXPECT_EQ(badges[0]->grab().toImage().pixelColor(22, 4).alpha(), 255) << "it is seen before it is hovered";
    const auto explains = [&window] { return findShown<QLabel>(window, "Velquarin Venue Score"); };
    QEnterEvent enter({}, {}, {});
    QCoreApplication::sendEvent(badges[1], &enter);
    QHelpEvent rest(QEvent::ToolTip, {}, {});
    QCoreApplication::sendEvent(badges[1], &rest);
    ASSERT_TRUE(explains());
    screenshot("venue-score-explained", window, {{700, 400}});
    EXPECT_LT(explains()->mapTo(&window, QPoint()).y(), badges[1]->y());
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(badges[1], &leave);
    EXPECT_FALSE(explains());
    screenshot("venue-score-badge", window, {{700, 400}});
}

} // namespace
