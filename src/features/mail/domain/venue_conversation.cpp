#include "features/mail/domain/venue_conversation.h"

#include "core/utils/search_text.h"
#include "core/values/stable_sort.h"

#include <QRegularExpression>

namespace {

bool comesBefore(ThreadSortBy sortBy, const EmailThread &a, const EmailThread &b) {
    switch (sortBy) {
    case ThreadSortBy::newest:
        return a.lastDate() > b.lastDate();
    case ThreadSortBy::oldest:
        return a.lastDate() < b.lastDate();
    case ThreadSortBy::subjectAZ:
        return a.subject.toLower() < b.subject.toLower();
    case ThreadSortBy::subjectZA:
        return a.subject.toLower() > b.subject.toLower();
    case ThreadSortBy::messageCountMost:
        return a.messageCount() > b.messageCount();
    case ThreadSortBy::messageCountLeast:
        return a.messageCount() < b.messageCount();
    }
    return false;
}

QString firstCharacter(const QString &word) { return word.left(word[0].isHighSurrogate() ? 2 : 1); }

} // namespace

const QList<ThreadOrder> &threadOrders() {
    static const QList<ThreadOrder> orders{{ThreadSortBy::newest, "Newest", "Newest First"},
                                           {ThreadSortBy::oldest, "Oldest", "Oldest First"},
                                           {ThreadSortBy::subjectAZ, "A-Z", "Subject (A-Z)"},
                                           {ThreadSortBy::subjectZA, "Z-A", "Subject (Z-A)"},
                                           {ThreadSortBy::messageCountMost, "Most Msg", "Most Messages"},
                                           {ThreadSortBy::messageCountLeast, "Least Msg", "Least Messages"}};
    return orders;
}

MessageDrafts draftsFromRecord(const QString &text) {
    MessageDrafts drafts;
    const Json record = Json::parse(text).value_or(Json());
    for (const auto &[thread, stored] : record.map()) {
        MessageDraft draft{.subject = stored[u"subject"].toString(),
                           .text = stored[u"text"].toString(),
                           .problem = stored[u"problem"].toString(),
                           .venue = stored[u"venue"].toString()};
        for (const Json &file : stored[u"files"].list())
            if (file.isText()) draft.files << file.toString();
        if (!draft.isEmpty()) drafts.insert(thread, draft);
    }
    return drafts;
}

QString recordOf(const MessageDrafts &drafts) {
    JsonObject record;
    for (auto draft = drafts.begin(); draft != drafts.end(); ++draft)
        if (!draft->isEmpty())
            record.set(draft.key(), JsonObject{{"subject", draft->subject},
                                               {"text", draft->text},
                                               {"files", draft->files},
                                               {"problem", draft->problem},
                                               {"venue", draft->venue}});
    return record.isEmpty() ? QString() : QString::fromUtf8(Json(record).toUtf8());
}

QList<Shared<EmailThread>> VenueMessagesState::filteredThreads() const {
    QList<Shared<EmailThread>> found;
    for (const auto &thread : threads)
        if (searchQuery.isEmpty() || holdsText(thread->subject, searchQuery) || holdsText(thread->snippet, searchQuery))
            found << thread;
    stableSort(found, [this](const auto &a, const auto &b) { return comesBefore(sortBy, *a, *b); });
    return found;
}

Shared<EmailThread> VenueMessagesState::selectedThread() const {
    const auto found = std::ranges::find(threads, selectedThreadId, [](const auto &thread) { return thread->id; });
    return found == threads.end() ? nullptr : *found;
}

// Nothing takes the page away on which somebody writes.
MessagesView shownView(const VenueMessagesState &state) {
    if (!state.threads.isEmpty() || state.isCreatingNewThread) return MessagesView::Conversation;
    if (state.isLoading) return MessagesView::Loading;
    return state.error.isEmpty() ? MessagesView::NoThreads : MessagesView::Failed;
}

QString subjectOfMessage(const VenueMessagesState &state) {
    if (state.isCreatingNewThread) return state.draft().subject.trimmed();
    const auto thread = state.selectedThread();
    if (!thread) return "Message from tour booking";
    return thread->subject.startsWith("re:", Qt::CaseInsensitive) ? thread->subject : "Re: " + thread->subject;
}

// The last one in brackets: the name before it may be made to look like the address of somebody else.
QString senderAddress(const QString &from) {
    static const QRegularExpression bracketed("<([^<>]+)>[^<>]*$");
    const auto match = bracketed.match(from);
    return (match.hasMatch() ? match.captured(1) : from).trimmed();
}

QString senderName(const QString &from) {
    const QString name = from.left(std::max<qsizetype>(0, from.lastIndexOf('<'))).remove('"').trimmed();
    return name.isEmpty() || name.contains('@') ? senderAddress(from) : name; // no name passes for another address
}

QString venueInitials(const QString &venueName) {
    const QStringList words = venueName.simplified().split(' ', Qt::SkipEmptyParts);
    if (words.isEmpty()) return "V";
    return (firstCharacter(words[0]) + (words.size() > 1 ? firstCharacter(words[1]) : QString())).toUpper();
}
