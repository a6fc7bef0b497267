#include "features/mail/presentation/venue_messages_screen.h"

#include "app/pages.h"
#include "features/mail/providers/venue_messages_notifier.h"
#include "features/mail/venue_mailbox.h"
#include "features/mail/widgets/message_list.h"
#include "features/tours/domain/venue.h"
#include "support/dialog_fixture.h"
#include "support/mailbox.h"

using namespace local_service;
using namespace std::chrono_literals;

namespace {

const auto provider = venueMessagesProvider(conversationWith(hallEmail, "tour"));
const QList<QSize> sizes{{1200, 800}, {400, 750}};

class VenueMessagesScreenTest : public DialogFixture {
protected:
    VenueMessagesScreenTest() {
        window.resize(1000, 700);
        scope.provide(pageTableProvider, shared(pageTable()));
        signIn(ownerEmail);
        signInToMailbox(*machine.secrets);
        service.state.mails.clear();
    }

    void open(const char *email = "booking@hall.example") {
        openVenueMessages(scope, &window, "tour",
                          shared(Venue{.venueName = "Harbour Hall", .contactEmail = LowerCaseText(email)}));
        runPending();
        ASSERT_TRUE(runUntil([this] { return !state().isLoading; }));
        runPending();
    }
    VenueMessagesState state() { return scope.read(provider); }
    void receive(const QString &thread, const QString &subject, const QByteArray &text, const QString &from = hallEmail,
                 const QList<Attachment> &files = {}) {
        ::receive(service.state, thread, {.from = from, .subject = subject, .html = text, .attachments = files});
    }
    void write(const QString &thread, const QByteArray &text) {
        ::receive(service.state, thread, {.from = ownerEmail, .to = hallEmail, .html = text});
    }
    void receiveSamples() {
        receive("t1", "Spring dates", "We have no free evening in May, I'm afraid.");
        receive(
            "t2", "Friday, 12 June: Northern Lights at Harbour Hall",
            "Hello Mara,<br>thanks for writing! The 12th is still free. Our stage plan and a picture of the hall are "
            "below, the rest is on harbour-hall.example/technical.<br><br>What do you need on stage?<br>Hannah",
            "Hannah <" + hallEmail + ">",
            {{"Stage plan.pdf", "application/pdf", "%PDF"}, {"hall.png", "image/png", "no picture"}});
        write("t2", "Hi Hannah, great! Our rider comes tomorrow.");
        receive("t2", "", "Hannah is away today. Doors at 19.00, load-in from 15.00. You reach me at sam@hall.example.",
                "Sam Okafor <sam@hall.example>");
    }
};

TEST_F(VenueMessagesScreenTest, AConversationIsReadAndAnswered) {
    receiveSamples();
    open();
    EXPECT_TRUE(says("Friday, 12 June: Northern Lights at Harbour Hall"));
    EXPECT_TRUE(says("Sam Okafor"));
    QTemporaryDir folder;
    QStringList files;
    for (const char *name : {"Rider.pdf", "Northern Lights - input list and stage plot 2026.pdf", "old.txt"}) {
        files << folder.filePath(name);
        ASSERT_TRUE(QFile(files.last()).open(QIODevice::WriteOnly));
    }
    machine.fileDialogs->chosen = files;
    button("Add Attachment")->setFocus();
    press("Add Attachment");
    EXPECT_EQ(window.focusWidget(), field("Type a message...")) << "the next key writes on";
    press("Remove old.txt");
    type("Type a message...", "See you there!");
    screenshot("venue-messages", window, sizes);
    QTest::keyClick(field("Type a message..."), Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return !state().isSending; }));
    runPending();
    EXPECT_EQ(service.state.mails.last().html, "See you there!");
    EXPECT_EQ(service.state.mails.last().attachments.size(), 2);
    EXPECT_EQ(state().selectedThread()->messageCount(), 4);
    EXPECT_EQ(field("Type a message...")->property("plainText"), "");

    receive("t1", "", "One has just become free");
    clock->advance(15s);
    ASSERT_TRUE(runUntil([this] { return state().threads.last()->messageCount() == 2; }));
    EXPECT_EQ(state().selectedThreadId, "t2");
}

TEST_F(VenueMessagesScreenTest, AFileOpensLongAfterItsMessageWasRead) {
    receiveSamples();
    open();
    service.fail("GET /gmail/v1/users/me/messages/{}/attachments/{}", {.status = 400, .times = 1});
    auto *file = findShown<QAbstractButton>(window, "hall.png");
    ASSERT_TRUE(file);
    file->click();
    EXPECT_TRUE(runUntil([this] { return says("This image can't be shown here."); }));
}

TEST_F(VenueMessagesScreenTest, ALongAnswerIsReadByKeyboard) {
    receive("t1", "Terms",
            "Read harbour-hall.example/terms first.<br>" + QByteArray("And then this.<br>").repeated(200));
    open();
    auto *message = findShown<QTextBrowser>(window, "Message");
    const QScrollBar *bar = findShown<MessageList>(window)->verticalScrollBar();
    message->setFocus();
    const auto placeAfter = [&](Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(message, key, modifiers);
        return bar->value();
    };
    EXPECT_EQ(placeAfter(Qt::Key_Home), 0);
    const int line = placeAfter(Qt::Key_Down), page = placeAfter(Qt::Key_PageDown);
    EXPECT_GT(line, 0);
    EXPECT_GT(page, line);
    EXPECT_GT(placeAfter(Qt::Key_Space), page);
    EXPECT_EQ(placeAfter(Qt::Key_Space, Qt::ShiftModifier), page);
    EXPECT_EQ(placeAfter(Qt::Key_End), bar->maximum());
    QTest::keyClick(message, Qt::Key_Tab);
    QTest::keyClick(message, Qt::Key_Return);
    ASSERT_EQ(machine.opener->links.size(), 1);
    EXPECT_EQ(machine.opener->links.first().host(), "harbour-hall.example");
}

TEST_F(VenueMessagesScreenTest, WhatIsAnsweredStaysInSightBesideALongAnswer) {
    receive("t1", "Terms", QByteArray("And then this.<br>").repeated(30));
    open();
    window.grab();
    const MessageList &list = *findShown<MessageList>(window);
    const auto end = [&list] { return list.verticalScrollBar()->value() + list.viewport()->height(); };
    const int seen = end();
    EXPECT_EQ(list.verticalScrollBar()->value(), 0);
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Backspace}) {
        for (int line = 0; line < 5; ++line) QTest::keyClick(field("Type a message..."), key, Qt::ShiftModifier);
        runPending();
        EXPECT_EQ(end(), seen);
        EXPECT_EQ(list.verticalScrollBar()->value() > 0, key == Qt::Key_Return);
    }
}

TEST_F(VenueMessagesScreenTest, TheFirstMessageIsWritten) {
    open();
    EXPECT_TRUE(says("No message threads yet"));
    screenshot("venue-messages-none", window, sizes);
    press("New Conversation");
    type("Type your first message...", "Hello");
    press("Send");
    EXPECT_TRUE(says("Please enter a subject for the new thread"));
    type("Subject", "Friday");
    screenshot("venue-messages-new", window, sizes);

    service.fail("POST /gmail/v1/users/me/messages/send", {.status = 400, .times = 1});
    press("Send");
    ASSERT_TRUE(runUntil([this] { return !state().isSending; }));
    runPending();
    EXPECT_TRUE(says("Failed to send message: "));
    screenshot("venue-messages-refused", window, sizes);
    press("Back"); // and the page
    press("Back");
    EXPECT_FALSE(button("Send"));

    open();
    press("New Conversation");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab); // from the subject
    EXPECT_TRUE(field("Type your first message...")->hasFocus());
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return !state().isSending; }));
    EXPECT_EQ(service.state.mails.last().subject, "Friday");
    EXPECT_EQ(service.state.mails.last().html, "Hello");
    runPending();
    EXPECT_TRUE(field("Type a message...")->hasFocus()); // who goes on typing presses no button
    EXPECT_TRUE(findShown<MessageList>(window));
}

TEST_F(VenueMessagesScreenTest, WhoHasGoneBackIsToldThatHisAnswerWasNotSent) {
    receiveSamples();
    for (const bool closesPage : {false, true}) {
        window.resize(500, 700);
        open();
        if (!field("Type a message...")) scope.notifier(provider).selectThread("t2");
        runPending();
        type("Type a message...", "See you there!");
        service.fail("POST /gmail/v1/users/me/messages/send", {.status = 400, .held = true});
        press("Send");
        ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
        press(closesPage ? "Back" : "Back to Threads");
        service.heal();
        ASSERT_TRUE(runUntil([this] { return !state().isSending; }));
        runPending();
        EXPECT_TRUE(says("booking@hall.example: Failed to send message: ")) << closesPage;
    }
}

TEST_F(VenueMessagesScreenTest, WhoeverOpensItFirstSignsIn) {
    receiveSamples();
    machine.secrets->secrets.clear();
    openVenueMessages(scope, &window, "tour", shared(Venue{.venueName = "Hall", .contactEmail = hallEmail}));
    ASSERT_TRUE(runUntil([this] { return !machine.opener->links.isEmpty(); }));
    runPending();
    screenshot("venue-messages-sign-in", window, sizes);
    press("Cancel");
    EXPECT_TRUE(says("Failed to authenticate with Gmail"));
    clock->advance(15s);
    runPending();
    EXPECT_EQ(machine.opener->links.size(), 1) << "what goes on by itself asks nobody";
    press("Retry");
    ASSERT_TRUE(runUntil([this] { return machine.opener->links.size() == 2; }));
    EXPECT_EQ(visit(machine.opener->links.last()), 200);
    ASSERT_TRUE(runUntil([this] { return !state().isLoading; }));
    EXPECT_EQ(state().threads.size(), 2);
}

TEST_F(VenueMessagesScreenTest, OfflineNobodyIsAskedToSignIn) {
    machine.secrets->secrets.clear();
    machine.connectivity->change({});
    open();
    EXPECT_TRUE(says("You're offline. Try again when the connection is back."));
    EXPECT_EQ(machine.opener->links, QList<QUrl>());
    screenshot("venue-messages-offline", window, sizes);
    machine.connectivity->change({Connection::Wifi});
    press("Retry");
    EXPECT_TRUE(runUntil([this] { return machine.opener->links.size() == 1; }));
}

TEST_F(VenueMessagesScreenTest, AFailureIsToldAndTriedAgain) {
    service.fail("GET /gmail/v1/users/me/threads", {.status = 500});
    open();
    EXPECT_TRUE(says("Failed to load messages: "));
    screenshot("venue-messages-failed", window, sizes);
    service.heal();
    receiveSamples();
    press("Retry");
    ASSERT_TRUE(runUntil([this] { return !state().isLoading; }));
    runPending();
    EXPECT_TRUE(button("Send"));
}

TEST_F(VenueMessagesScreenTest, ANarrowWindowShowsOneThingAtATime) {
    window.resize(500, 700);
    receiveSamples();
    open();
    EXPECT_FALSE(field("Search threads..."));
    press("Back to Threads");
    EXPECT_TRUE(field("Search threads..."));
    EXPECT_FALSE(button("Send"));
    type("Search threads...", "spring");
    screenshot("venue-messages-threads", window, {{400, 750}});
    window.resize(1000, 700);
    runPending();
    EXPECT_TRUE(says("Select a thread or start a new conversation"));
    EXPECT_TRUE(says("Spring dates"));
    EXPECT_FALSE(says("Friday, 12 June: Northern Lights at Harbour Hall"));
}

TEST_F(VenueMessagesScreenTest, WithoutAnAddressThereIsNothingToWriteTo) {
    openVenueMessages(scope, &window, "tour", shared(Venue{.venueName = "Hall", .contactEmail = "not provided"}));
    runPending();
    EXPECT_TRUE(says("No email address available"));
    EXPECT_FALSE(button("Refresh messages"));
    clock->advance(15s);
    EXPECT_TRUE(service.requests("GET /gmail/v1/users/me/threads").isEmpty());
}

} // namespace
