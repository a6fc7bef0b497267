#include "features/tours/domain/email_thread.h"

#include "core/values/date_time.h"

#include <gtest/gtest.h>

namespace {

VenueMessage message(const char *json) {
    return VenueMessage::fromGmailData(Json::parse(json).value(), "ann@band.example");
}

TEST(VenueMessage, IsReadFromTheMailServicesMap) {
    const VenueMessage read =
        message(R"({"from":"Ann <ANN@band.example>","subject":"Hi","date":"Tue, 3 Mar 2026","message-id":"<1@x>",
        "timestamp":"1772539200123","id":"m1","body":"Hello","attachments":[{"filename":"rider.pdf","partId":"2","mimeType":"application/pdf"}]})");
    EXPECT_EQ(read.id, "m1");
    EXPECT_EQ(read.messageId, "<1@x>");
    EXPECT_TRUE(read.isFromMe);
    EXPECT_EQ(read.date, Instant::fromMilliseconds(1772539200123));
    EXPECT_EQ(read.attachments, QList({MailAttachment{"rider.pdf", "2", "application/pdf"}}));
    EXPECT_FALSE(message(R"({"from":"booking@venue.example"})").isFromMe);
    EXPECT_FALSE(VenueMessage::fromGmailData(JsonObject{{"from", "booking@venue.example"}}, "").isFromMe);
}

TEST(VenueMessage, TakesTheFirstDateThatCanBeRead) {
    EXPECT_EQ(message(R"({"timestamp":"soon","date":"2026-03-03T12:00:00Z"})").date,
              DateTime::utc(QDate(2026, 3, 3), QTime(12, 0)).instant());
    const Instant now = message(R"({"timestamp":"","date":"Tue, 3 Mar 2026"})").date;
    EXPECT_LT(Instant::now() - now, std::chrono::minutes(1));
}

TEST(EmailThread, PreviewsItsLastMessageOnOneLine) {
    const auto preview = [](const QString &body) {
        return EmailThread{.snippet = "snippet",
                           .messages = {VenueMessage{.body = "first"}, VenueMessage{.body = body}}}
            .preview();
    };
    const QString hundred(100, 'x');
    EXPECT_EQ((EmailThread{.snippet = "snippet"}).preview(), "snippet");
    EXPECT_EQ(preview("\nSee you\r\non Friday\n"), "See you on Friday");
    EXPECT_EQ(preview(hundred + " "), hundred);
    EXPECT_EQ(preview(hundred + "x"), hundred + "...");
    EXPECT_EQ(preview(hundred.chopped(1) + "🎸"), hundred.chopped(1) + "...");
}

} // namespace
