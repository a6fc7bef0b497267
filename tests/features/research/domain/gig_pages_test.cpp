#include "features/research/domain/gig_pages.h"

#include <gtest/gtest.h>

TEST(GigPages, ArtistsAreFoundWithTheirPictures) {
    const QString page = R"(
        <li class="artist"><a class="thumb search-link" data-id="42"><img class="profile-pic" src="//img.site/42.jpg"></a>
            <p class="summary"><a><strong> Low Tide </strong></a></p></li>
        <li class="artist"><a class="thumb search-link" data-id="none"></a><p class="summary"><a><strong>No Number</strong></a></p></li>
        <li class="artist"><p class="summary"><a><strong>No link</strong></a></p></li>)";
    EXPECT_EQ(artistsFound(page),
              (QList<ArtistSearchResult>{{.name = "Low Tide", .dataId = 42, .imageUrl = "https://img.site/42.jpg"}}));
}

TEST(GigPages, CountsThePagesOfAHistory) {
    const QString events = "<div id='event-listings'><ul class='event-listings'><li title='x'></li></ul></div>";
    EXPECT_EQ(gigPageCount("<p>nothing"), 0);
    EXPECT_EQ(gigPageCount(events), 1);
    EXPECT_EQ(gigPageCount(events + "<div class='pagination'><a href='/g?page=2'>2</a><a href='/g?page=17'> 17 </a>"
                                    "<a href='/g?page=2'>Next</a></div>"),
              17);
}

TEST(GigPages, ReadsPastShows) {
    const auto rows = gigRows(R"(<h1>Gigography</h1><div id="event-listings"><ul class="event-listings">
        <li class="with-date">March</li>
        <li title=" Saturday 7 March 2020 "><p class="artists summary"><strong>Low Tide</strong> with others</p>
            <p class="location"><span class="venue-name"><a href="/venues/77-blue-room">Blue Room</a></span>,
            <a href="/metro-areas/24495-leeds"><span>Leeds, UK</span></a></p></li>
        <li title="Friday"><p class="location"><span class="venue-name"><a href="/elsewhere">Barn</a></span>
            <a href="/metro-areas/1-york"> York </a></p></li></ul></div>)");
    ASSERT_TRUE(rows && rows->size() == 2);
    EXPECT_EQ(QString::fromUtf8(Json(rows->first()).toUtf8()),
              R"({"Date":"Saturday 7 March 2020","Event/Artist":"Low Tide","Venue":"Blue Room","Location":"Leeds, UK",)"
              R"("Venue ID":"77","Capacity":"","Address":"","Contact Phone":"","Latitude":"","Longitude":""})");
    EXPECT_EQ(rows->last()[u"Venue ID"].toString() + rows->last()[u"Location"].toString(), "York");
    EXPECT_FALSE(gigRows("<p>Please wait</p>")) << "another page in its place is not an empty history";
}

TEST(GigPages, SimilarArtistsComeFromBothLayouts) {
    const QString cards = R"(<div class="related-artists-v2__artist-card" data-artist-id="7">
            <b class="related-artists-v2__artist-name"> The  Night
            Owls! </b></div>
        <div class="related-artists-v2__artist-card" data-artist-id="8"><b class="related-artists-v2__artist-name"></b></div>)";
    EXPECT_EQ(similarArtistSlugs(cards + cards, "1-low-tide"), QStringList("7-the-night-owls"));
    const QString links = R"(<div class="related-artists"><a href="/artists/1-low-tide">Low Tide</a>
        <a href="/artists/9-heron">Heron</a><a href="/artists/9-heron/gigography">Past</a></div>)";
    EXPECT_EQ(similarArtistSlugs(links, "1-low-tide"), QStringList("9-heron"));
}
