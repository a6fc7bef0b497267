#pragma once
// What the user reads and writes: the messages of a thread, or the first one of a new thread.
#include "core/state/scope.h"
#include "features/mail/domain/venue_conversation.h"
#include "features/mail/widgets/message_row.h"

#include <QPointer>

class IconButton;
class MessageInput;
class MessageList;
class QLineEdit;
class TextLabel;

class MessagePane : public QWidget {
public:
    MessagePane(Scope &scope, const QString &conversation, const QString &tourId);
    void setCompact(bool on); // it has a way back to the list

private:
    QWidget *makeThread(const QString &tourId);
    QWidget *makeNewThread(const QString &tourId);
    void show(const VenueMessagesState &state);
    MessageActions actions();

    Scope &scope;
    const QString conversation;
    IconButton *const back;
    TextLabel *const title, *const recipients;
    QLineEdit *const subject;
    QWidget *const messagesPlace;
    QPointer<MessageList> messages;
    QString shownThread;
    QWidget *const nothing, *const thread, *const newThread;
};
