#include "features/mail/domain/venue_conversation.h"

#include <gtest/gtest.h>

namespace {

Shared<EmailThread> thread(const char *id, const char *subject, int day, int messages, const char *snippet = "") {
    EmailThread thread{.id = id, .subject = subject, .snippet = snippet};
    for (int i = 0; i < messages; ++i)
        thread.messages << VenueMessage{.date = Instant() + std::chrono::hours(24 * day)};
    return shared(thread);
}

QString idsOf(const VenueMessagesState &state) {
    QStringList ids;
    for (const auto &thread : state.filteredThreads()) ids << thread->id;
    return ids.join(' ');
}

TEST(VenueConversation, FindsAndSortsThreads) {
    VenueMessagesState state{.threads = {thread("new", "beer", 9, 2), thread("old", "Apples", 2, 5, "Load-in at NOON"),
                                         thread("mid", "Cables", 4, 1)}};
    const std::pair<ThreadSortBy, const char *> orders[]{
        {ThreadSortBy::newest, "new mid old"},           {ThreadSortBy::oldest, "old mid new"},
        {ThreadSortBy::subjectAZ, "old new mid"},        {ThreadSortBy::subjectZA, "mid new old"},
        {ThreadSortBy::messageCountMost, "old new mid"}, {ThreadSortBy::messageCountLeast, "mid new old"}};
    for (const auto &[sortBy, ids] : orders) {
        state.sortBy = sortBy;
        EXPECT_EQ(idsOf(state), ids);
    }
    state.searchQuery = "BEER";
    EXPECT_EQ(idsOf(state), "new");
    state.searchQuery = "noon";
    EXPECT_EQ(idsOf(state), "old");
}

TEST(VenueConversation, NothingTakesThePageAwayOnWhichSomebodyWrites) {
    EXPECT_EQ(shownView({.isLoading = true}), MessagesView::Loading);
    EXPECT_EQ(shownView({.error = "offline"}), MessagesView::Failed);
    EXPECT_EQ(shownView({}), MessagesView::NoThreads);
    EXPECT_EQ(shownView({.isLoading = true, .error = "offline", .isCreatingNewThread = true}),
              MessagesView::Conversation);
    EXPECT_EQ(shownView({.threads = {thread("1", "", 1, 1)}, .error = "offline"}), MessagesView::Conversation);
}

TEST(VenueConversation, AnAnswerIsMarkedOnce) {
    VenueMessagesState state{.threads = {thread("1", "Friday", 1, 1), thread("2", "RE: Friday", 1, 1)}};
    EXPECT_EQ(subjectOfMessage(state), "Message from tour booking");
    state.selectedThreadId = "1";
    EXPECT_EQ(subjectOfMessage(state), "Re: Friday");
    state.selectedThreadId = "2";
    EXPECT_EQ(subjectOfMessage(state), "RE: Friday");
    state.isCreatingNewThread = true;
    state.drafts[""].subject = " Saturday ";
    EXPECT_EQ(subjectOfMessage(state), "Saturday");
}

TEST(VenueConversation, WhatIsTypedIsStoredAndReadAgain) {
    const MessageDrafts drafts{{"", {"Friday", "Hi \"Sam\"\n", {"/tmp/a b.pdf"}, "refused"}}, {"t1", {{}, "Hello"}}};
    EXPECT_EQ(draftsFromRecord(recordOf(drafts)), drafts);
    EXPECT_EQ(recordOf({{"t1", {.problem = "refused"}}}), "") << "there is nothing to send any more";
    for (const char *odd : {"", "[]", "{\"t1\": 3}", "{\"t1\": {\"files\": [3]}}", "{half"})
        EXPECT_EQ(draftsFromRecord(odd), MessageDrafts()) << odd;
}

TEST(VenueConversation, Names) {
    const std::pair<const char *, const char *> initials[]{
        {"", "V"}, {"  ", "V"}, {"paradiso", "P"}, {" the  old fire station", "TO"}, {"🎸 bar", "🎸B"}};
    for (const auto &[name, expected] : initials) EXPECT_EQ(venueInitials(name), expected) << name;
    const std::pair<const char *, const char *> senders[]{{"Sam Okafor <sam@venue.example>", "Sam Okafor"},
                                                          {"\"Okafor, Sam\" <sam@venue.example>", "Okafor, Sam"},
                                                          {"<sam@venue.example>", "sam@venue.example"},
                                                          {" sam@venue.example", "sam@venue.example"},
                                                          {"\"sam@venue.example\" <x@else.example>", "x@else.example"}};
    for (const auto &[from, expected] : senders) EXPECT_EQ(senderName(from), expected) << from;
    EXPECT_EQ(senderAddress("\"Hall <booking@hall.example>\" <stranger@else.example>"), "stranger@else.example");
}

} // namespace
