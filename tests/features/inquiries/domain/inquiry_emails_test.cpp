#include "features/inquiries/domain/inquiry_emails.h"

#include "features/itinerary/sample_itinerary.h"

#include <gtest/gtest.h>

namespace {

Inquiry atTheHall(const std::optional<QString> &name) {
    return {show(2, "Hall <3", "Leeds, UK"),
            shared(Venue{.venueName = "Hall <3", .contactFirstName = name, .contactEmail = "sam@hall.example"})};
}

TEST(InquiryEmailsTest, FillTheTemplateForOneNight) {
    Tour tour = sampleTour({});
    tour.artist = "Aurora";
    const InquiryTemplate form{.text = "<p>Hi Contact Name, Venue Name on Show Date?</p>",
                               .dateFormat = DateFormat("dd/MM/yyyy"),
                               .greetingWithoutName = "Hi there"};
    const EmailDraft draft = inquiryEmail(atTheHall("Sam"), tour, form);
    EXPECT_EQ(draft.recipient, "sam@hall.example");
    EXPECT_EQ(draft.subject, "Booking Inquiry: Aurora at Hall <3");
    EXPECT_EQ(draft.body, "<p>Hi Sam, Hall &lt;3 on 02/03/2026?</p>");
    EXPECT_EQ(inquiryEmail(atTheHall("N/A"), tour, form).body, "<p>Hi there, Hall &lt;3 on 02/03/2026?</p>");

    Tour another = tour;
    another.id = "another";
    EXPECT_NE(inquiryEmail(atTheHall("Sam"), another, form).tourId, draft.tourId) << "though they look the same";

    const EmailDraft test = testInquiry({"Mara", " mara@band.example "}, march(9), tour, form);
    EXPECT_EQ(test.recipient, "mara@band.example");
    EXPECT_EQ(test.subject, "TEST: Booking Inquiry: Aurora at Test Venue");
    EXPECT_EQ(test.body, "<p>Hi Mara, Test Venue on 09/03/2026?</p>");
}

TEST(InquiryEmailsTest, NoVenueGetsTheSameWordsTwice) {
    const auto hall = atTheHall("Sam");
    const Shared<Venue> cellar = shared(Venue{.venueName = "Cellar", .contactEmail = hall.venue->contactEmail});
    const QList<Inquiry> nights{hall,
                                {show(3, "Hall <3", "Leeds, UK"), hall.venue},
                                {show(4, "Cellar", ""), cellar},
                                {show(5, "Hall <3", "Leeds"), atTheHall({}).venue}};
    const auto count = [&nights](const char *text) {
        return withoutRepeated(nights, sampleTour({}), {.text = text, .dateFormat = DateFormat()}).size();
    };
    EXPECT_EQ(count("<p>Hi Contact Name, is there a night from Start Date on?</p>"), 2);
    EXPECT_EQ(count("<p>Hi Contact Name, is Show Date free?</p>"), 4);
}

TEST(InquiryEmailsTest, AConfirmationIsSignedByWhoeverThereIs) {
    Tour tour = sampleTour({});
    tour.artist = "Aurora & Co";
    const auto signature = [&tour] {
        return showConfirmation(atTheHall({}), tour, DateFormat()).body.section("Best regards,<br/>", 1);
    };
    EXPECT_EQ(signature(), "The team for Aurora &amp; Co</p>");
    tour.bookingAgent = "Ben";
    tour.tourManager = " ";
    EXPECT_EQ(signature(), "Ben</p>");
    tour.tourManager = "Kim";
    EXPECT_EQ(signature(), "Kim</p>");

    const EmailDraft draft = showConfirmation(atTheHall("Sam"), tour, DateFormat());
    EXPECT_EQ(draft.subject, "Show Confirmation: Aurora & Co at Hall <3 on Mar 2, 2026");
    EXPECT_TRUE(
        draft.body.startsWith("<p>Hi Sam,<br/><br/>This is to formally confirm our booking for Aurora &amp; Co"));
}

} // namespace
