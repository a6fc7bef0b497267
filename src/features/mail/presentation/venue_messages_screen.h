#pragma once
// The page on which the user reads and answers the e-mails of a venue:
//     openVenueMessages(scope, this, tourId, venue);
#include "core/async/task.h"
#include "features/navigation/providers/page_table.h"

class MessagePane;
class TextLabel;
class ThreadList;

void openVenueMessages(Scope &scope, QWidget *context, const QString &tourId, const Shared<Venue> &venue);

class VenueMessagesScreen : public QWidget {
public:
    VenueMessagesScreen(Scope &scope, const QString &tourId, const Shared<Venue> &venue);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void begin();
    void makeViews(const QString &tourId, const Venue &venue);
    QWidget *makeConversation(const QString &tourId);
    void show(const struct VenueMessagesState &state);
    void arrange();
    Task<> followMailbox();

    Scope &scope;
    const QString conversation; // empty when the venue has no address
    QList<QWidget *> views;     // by MessagesView
    TextLabel *failure = nullptr;
    ThreadList *threads = nullptr;
    QWidget *line = nullptr, *progress = nullptr, *pane = nullptr;
    MessagePane *messages = nullptr;
};

WindowPage venueMessagesPage();
