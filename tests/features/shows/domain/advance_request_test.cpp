#include "features/shows/domain/advance_request.h"

#include "features/itinerary/sample_itinerary.h"

#include <gtest/gtest.h>

TEST(AdvanceRequest, NamesTheConfirmedNightsToComeThatShareItsForm) {
    Tour tour = sampleTour({show(2, "Hall", "Leeds, UK"), show(3, "Hall", "Leeds, UK"), show(4, "Barn", "York, UK"),
                            show(5, "Hall", "Leeds, UK"), show(6, "Hall", "Leeds, UK")});
    for (const int night : {2, 3, 4, 5}) tour = withShowConfirmed(tour, night, true);
    const Inquiry asked{itineraryOf(tour).first(), tour.savedVenues.first()};
    const std::pair<int, const char *> cases[]{
        {1, "Mar 2, Mar 3 and Mar 5"}, {3, "Mar 3 and Mar 5"}, {5, "Mar 5"}, {6, "Mar 2"}};
    for (const auto &[today, nights] : cases) {
        const EmailDraft mail =
            advanceRequest(asked, tour, "https://form.example", march(today).date(), DateFormat("MMM d"));
        EXPECT_TRUE(mail.subject.endsWith(QString(" at Hall on ") + nights)) << mail.subject;
        EXPECT_TRUE(mail.body.contains(QString(" at Hall on ") + nights + ". So")) << mail.body;
    }
}
