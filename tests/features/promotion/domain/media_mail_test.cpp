#include "features/promotion/domain/media_mail.h"

#include "features/settings/domain/email_templates.h"
#include "features/tours/domain/tour.h"

#include <gtest/gtest.h>

namespace {

TEST(MediaMailTest, IsFilledInForEachOutlet) {
    const QString text = "<p>Hi {{Contact Name}}, Contact Name: Document Name of Artist Name. Your Name</p>";
    struct Case {
        MediaOutlet outlet;
        Tour tour;
        const char *body;
    };
    const Case cases[]{
        {{.name = "Radio", .contactFirstName = "Jo"},
         {.artist = "AC & Co", .bookingAgent = "Mara"},
         "Hi Jo, Jo: Press Release of AC &amp; Co. Mara"},
        {{.name = "Radio", .contactFirstName = "N/A"},
         {.artist = "Larks", .tourManager = "Tom", .bookingAgent = " "},
         "Hey there, Radio: Press Release of Larks. Tom"},
        {{.contactFirstName = "Music"}, {.artist = "Larks"}, "Hey there, there: Press Release of Larks. Larks"}};
    for (const auto &[outlet, tour, body] : cases)
        EXPECT_TRUE(mediaMail(outlet, tour, text).body.contains(body)) << mediaMail(outlet, tour, text).body;
    const Tour tour{.artist = "AC/DC: \"Live\""};
    EXPECT_EQ(mediaMail({}, tour, text).subject, "Music Submission: AC/DC: \"Live\"");
    EXPECT_EQ(pressReleaseFileName(tour), "Press-Release-ACDC Live.pdf");
}

TEST(MediaMailTest, FillsInWhateverTheTemplatesOffer) {
    const Tour tour{.artist = "Larks", .bookingAgent = "Mara", .startDate = DateTime(QDate(2026, 5, 2))};
    const QString text = templateVariables(EmailKind::Media).join('|');
    EXPECT_EQ(mediaMail({.name = "Radio"}, tour, text).body, "<p>Radio|Larks|Mara|Mara|May 2, 2026|</p>");
}

} // namespace
