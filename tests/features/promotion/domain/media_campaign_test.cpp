#include "features/promotion/domain/media_campaign.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

MediaOutlet outlet(const QString &name, const QString &type, const QString &source, const QString &email = {},
                   const QString &status = {}) {
    return {.name = name, .type = type, .searchSource = source, .email = email, .contactStatus = status};
}

Tour tourWith(const QList<MediaOutlet> &outlets) {
    Tour tour;
    tour.savedVenues << shared(Venue{.venueName = "Hall"});
    for (const MediaOutlet &each : outlets) tour.savedMedia << shared(each);
    return tour;
}

QString shown(const QList<OutletGroup> &groups) { // "Venue: Hall (Newspaper: Courier, Echo) ..."
    QStringList texts;
    for (const OutletGroup &group : groups) {
        QStringList types;
        for (const OutletsOfType &each : group.types) {
            QStringList names;
            for (const auto &outlet : each.outlets) names << outlet->name;
            types << each.type + ": " + names.join(", ");
        }
        texts << titleOf(group) + " (" + types.join("; ") + ")";
    }
    return texts.join(' ');
}

TEST(MediaCampaignTest, CountsWhoCanBeWrittenTo) {
    MediaOutlet other = outlet("Other", "Magazine", "Hall", "a@other.example");
    other.savedToCampaign = false;
    const Tour tour = tourWith(
        {outlet("A", "Newspaper", "Hall", "a@a.example", "contacted"), outlet("B", "Newspaper", "Hall", "b@b.example"),
         outlet("C", "Newspaper", "Hall", "N/A"), outlet("D", "Newspaper", "Hall", "desk at d.example"),
         outlet("B", "Newspaper", "Hall", "b@b.example"), other});
    const CampaignFigures figures = figuresOf(campaignOf(tour));
    EXPECT_EQ(figures, (CampaignFigures{.outlets = 5, .contacted = 1, .withEmail = 3, .ready = 2}));
    EXPECT_EQ(figures.toContact(), 4);
    EXPECT_EQ(figures.withoutEmail(), 2);
    ASSERT_EQ(readyOutlets(tour).size(), 1) << "the one that is there twice gets one email";
    EXPECT_EQ(readyOutlets(tour)[0]->name, "B");
}

TEST(MediaCampaignTest, GroupsOutletsByPlaceAndType) {
    const Tour tour = tourWith({outlet("Guide", "Online Outlet", "York"), outlet("Zine", "Fanzine", "Hall"),
                                outlet("Radio", "Radio Station", "Hall", "", "contacted"),
                                outlet("Courier", "Newspaper", "Hall"), outlet("Echo", "Newspaper", "Hall")});
    EXPECT_EQ(shown(campaignGroups(tour, "all", "")), "Venue: Hall (Newspaper: Courier, Echo; Radio Station: Radio; "
                                                      "Fanzine: Zine) Location: York (Online Outlet: Guide)");
    EXPECT_EQ(shown(campaignGroups(tour, CampaignFilter::contacted, "")), "Venue: Hall (Radio Station: Radio)");
    EXPECT_EQ(shown(campaignGroups(tour, CampaignFilter::toContact, " NEWS ")),
              "Venue: Hall (Newspaper: Courier, Echo)");
    EXPECT_EQ(shown(campaignGroups(tour, "all", "nothing")), "");
}

TEST(MediaCampaignTest, ShowsWhatWasFoundAroundVenuesOrElsewhere) {
    const Tour tour = tourWith({outlet("Guide", "Online Outlet", "York"), outlet("Courier", "Newspaper", "Hall")});
    const MediaOutlets latest{shared(outlet("Courier", "Newspaper", "Hall")),
                              shared(outlet("Echo", "Magazine", "Hall"))};
    EXPECT_EQ(shown(discoveredGroups(tour, latest, true)), "Venue: Hall (Magazine: Echo; Newspaper: Courier)");
    EXPECT_EQ(shown(discoveredGroups(tour, latest, false)), "Location: York (Online Outlet: Guide)");
}

} // namespace
