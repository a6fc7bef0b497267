#include "features/mail/domain/booking_text.h"

#include "features/settings/domain/email_templates.h"
#include "features/tours/domain/tour.h"

#include <gtest/gtest.h>

namespace {

Tour sampleTour() {
    Tour tour;
    tour.artist = "Glass & Harbour";
    tour.startDate = DateTime(QDate(2026, 5, 2));
    return tour;
}

QString filled(const QString &text, BookingInquiry inquiry, const Tour &tour = sampleTour()) {
    inquiry.venueName = "The \"Rooms\" <Leeds>";
    return bookingText(text, inquiry, tour, DateFormat("dd/MM/yyyy"));
}

TEST(BookingTextTest, FillsInWhatIsKnown) {
    const BookingInquiry inquiry{.contactName = "Hannah",
                                 .showDates = {DateTime(QDate(2026, 5, 12)), DateTime(QDate(2026, 5, 14))}};
    const struct {
        const char *text, *expected;
    } cases[] = {
        {"<p>Hi Contact Name,<br/>Artist Name at {{Venue Name}}</p>",
         "<p>Hi Hannah,<br/>Glass &amp; Harbour at The &quot;Rooms&quot; &lt;Leeds&gt;</p>"},
        {"<p>Hi <strong style=\"color: #6CC590\">Contact Name</strong>!</p>", "<p>Hi Hannah!</p>"},
        {"Hi {{Contact Name}},\nfrom Start Date to End Date.", "<p>Hi Hannah,<br/>from May 2, 2026 to .</p>"},
        {"<p>On {{Show Date}}. Booking Agent Name</p>", "<p>On 12/05/2026 and 14/05/2026. Glass &amp; Harbour</p>"},
    };
    for (const auto &[text, expected] : cases) EXPECT_EQ(filled(text, inquiry), expected);

    EXPECT_EQ(filled("On Show Date?", {}), "<p>On a date that suits you?</p>");

    Tour tour = sampleTour();
    tour.bookingAgent = " ";
    tour.tourManager = "Venue Name";
    EXPECT_EQ(filled("Booking Agent Name", inquiry, tour), "<p>Venue Name</p>") << "what was filled in is no variable";
    tour.startDate = {};
    EXPECT_EQ(filled("Start Date", inquiry, tour), "<p>the near future</p>");
}

TEST(BookingTextTest, AMissingNameIsNeverGreeted) {
    const QList<std::optional<QString>> nobody{{},        "",        "N/A",        "not provided",       "Error",
                                               "Unknown", "Booking", "The Editor", "Not publicly listed"};
    for (const auto &name : nobody) {
        EXPECT_EQ(filled("Hi {{Contact Name}}, dear Contact Name", {.contactName = name}),
                  "<p>Hi there, dear there</p>");
        EXPECT_EQ(filled("Hi Contact Name", {.contactName = name, .greetingWithoutName = "Hey there"}),
                  "<p>Hey there</p>");
    }
    EXPECT_EQ(filled("Hi Contact Name", {.contactName = "Booking Team"}), "<p>Hi Booking Team</p>") << "as typed";
}

TEST(BookingTextTest, FillsInWhateverTheTemplatesOffer) {
    Tour tour = sampleTour();
    tour.bookingAgent = "Mara";
    const QString text = templateVariables(EmailKind::Booking).join('|');
    EXPECT_EQ(filled(text, {.contactName = "Hannah"}, tour),
              "<p>Hannah|Glass &amp; Harbour|Mara|Mara|May 2, 2026||The &quot;Rooms&quot; &lt;Leeds&gt;</p>");
}

} // namespace
