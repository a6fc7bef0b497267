#pragma once
// The conversation with a venue: the threads of the user's mailbox that it is part of, and what the user is writing.
#include "core/values/records.h"
#include "features/tours/domain/email_thread.h"

#include <QMap>

enum class ThreadSortBy { newest, oldest, subjectAZ, subjectZA, messageCountMost, messageCountLeast };

struct ThreadOrder {
    ThreadSortBy sortBy;
    QString shortName, name;
};
const QList<ThreadOrder> &threadOrders(); // as they are offered

struct MessageDraft {     // what was typed and chosen, and isn't sent yet
    QString subject = {}; // of a new thread
    QString text = {};
    QStringList files = {}; // paths
    QString problem = {};   // why it was not, or may not have been, sent
    QString venue = {};     // whose it is, where the tour has one with the address; see Venue::key()
    bool isEmpty() const { return subject.isEmpty() && text.isEmpty() && files.isEmpty(); }
    bool operator==(const MessageDraft &) const = default;
};

using MessageDrafts = QMap<QString, MessageDraft>;   // by thread; that of a new one has an empty id
MessageDrafts draftsFromRecord(const QString &text); // as this machine has stored them
QString recordOf(const MessageDrafts &drafts);

struct VenueMessagesState {
    QList<Shared<EmailThread>> threads; // newest first
    QString selectedThreadId;           // empty: none
    bool isLoading = false;             // and shows it
    bool isSending = false;
    QString error; // of the last load
    QString searchQuery;
    ThreadSortBy sortBy = ThreadSortBy::newest;
    bool isCreatingNewThread = false;
    MessageDrafts drafts;

    QList<Shared<EmailThread>> filteredThreads() const;
    Shared<EmailThread> selectedThread() const; // null: none
    QString threadOfDraft() const { return isCreatingNewThread ? QString() : selectedThreadId; }
    MessageDraft draft() const { return drafts.value(threadOfDraft()); } // the one that the user sees
    bool operator==(const VenueMessagesState &) const = default;
};

enum class MessagesView { Loading, Failed, NoThreads, Conversation };
MessagesView shownView(const VenueMessagesState &state);

QString subjectOfMessage(const VenueMessagesState &state); // of the one that the user is writing

QString senderName(const QString &from);    // "Sam Okafor" for "Sam Okafor <sam@venue.example>"
QString senderAddress(const QString &from); // "sam@venue.example"
QString venueInitials(const QString &venueName);
