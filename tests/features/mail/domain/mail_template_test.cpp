#include "features/mail/domain/mail_template.h"

#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_note.h"

#include <gtest/gtest.h>

namespace {

const TemplateWords contractWords{.variables = {{"Contact Name", "The Rooms"},
                                                {"Document Name", "Artist Name <draft>"},
                                                {"Artist Name", "The Larks"}},
                                  .greeting = "Hey there,"};

TEST(MailTemplateTest, FillsEachPlaceOnce) {
    const struct {
        const char *text, *expected;
    } cases[] = {
        {"<p>Document Name, {{Document Name}}</p>", "<p>Artist Name &lt;draft&gt;, Artist Name &lt;draft&gt;</p>"},
        {"Hi {{Contact Name}},\nContact Name", "<p>Hey there,<br/>The Rooms</p>"},
        {"<p>Hi <strong style=\"color: #6CC590\">Contact Name</strong>, Artist Name</p>",
         "<p>Hey there, The Larks</p>"},
        {"Hi Contact Name!", "<p>Hi The Rooms!</p>"},
        {"Dear Contact Name,", "<p>Dear The Rooms,</p>"},
        {"{{Show Date}} {{", "<p>{{Show Date}} {{</p>"},
    };
    for (const auto &[text, expected] : cases) EXPECT_EQ(filledTemplate(text, contractWords), expected);
    EXPECT_EQ(filledTemplate("Hi Contact Name", {.variables = {{"Contact Name", "Sam"}}, .greeting = "Hey there"}),
              "<p>Hey there</p>");
    EXPECT_EQ(filledTemplate("Show Date", {.variables = {{"Show", "a"}, {"Show Date", "b"}}}), "<p>b</p>");
}

TEST(MailTemplateTest, TheToursOwnTemplateWins) {
    Tour tour;
    EXPECT_TRUE(mailTemplate(EmailKind::Booking, tour, {}).contains("I'm Artist Name"));
    AppSettings settings;
    settings.isArtistBooking = false;
    EXPECT_TRUE(mailTemplate(EmailKind::Booking, tour, settings).contains("We're booking"));
    settings.customBookingTemplateManager = "Mine";
    EXPECT_EQ(mailTemplate(EmailKind::Booking, tour, settings), "Mine");
    for (const auto &[kind, stored] :
         {std::pair(EmailKind::Booking, "Hi Contact Name"), std::pair(EmailKind::Media, "Hi Contact Name"),
          std::pair(EmailKind::Contract, "Hi [Contact Name]")}) {
        TourNote note;
        note.title = templateNoteTitle(kind);
        note.content = "Hi [Contact Name]";
        tour.notes << shared(note);
        EXPECT_EQ(mailTemplate(kind, tour, settings), stored);
    }
}

TEST(MailTemplateTest, SignsForWhoeverHandlesTheTour) {
    Tour tour;
    EXPECT_EQ(senderName(tour, "The Larks"), "The Larks");
    tour.bookingAgent = " ";
    tour.tourManager = "Kim";
    EXPECT_EQ(senderName(tour, "The Larks"), "Kim");
}

} // namespace
