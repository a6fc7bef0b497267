#pragma once
// Where the user writes to a venue. What is typed and chosen belongs to the conversation, and is there again when the
// page is opened anew.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/mail/domain/venue_conversation.h"

#include <QWidget>

class Button;
class TextField;
class TextLabel;

class MessageInput : public QWidget {
    Q_OBJECT
public:
    MessageInput(Scope &scope, const QString &conversation, const QString &hint);

Q_SIGNALS:
    void sent();
    void lacksSubject();

protected:
    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *field, QEvent *event) override;

private:
    void show(const VenueMessagesState &state);
    void showFiles(const QStringList &paths);
    Task<> chooseFiles();
    Task<> send();

    Scope &scope;
    const QString conversation;
    TextLabel *const problem;
    QWidget *const files;
    QStringList shownFiles;
    Button *const attach, *const cancel, *const submit;
    TextField *const text;
};
