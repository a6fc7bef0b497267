#pragma once
// The threads with a venue: searched, sorted, and one of them chosen.
#include "core/state/scope.h"
#include "core/widgets/record_rows.h"
#include "features/mail/domain/venue_conversation.h"

class Button;
class Pill;
class TextField;
class ThreadRow;

class ThreadList : public QWidget {
public:
    ThreadList(Scope &scope, const QString &conversation, const QString &tourId);

private:
    QWidget *makeHeader(const QString &tourId);
    QWidget *makeOrder();
    void show(const VenueMessagesState &state);
    void offerOrders();

    Scope &scope;
    const QString conversation;
    Pill *const count;
    TextField *const search;
    Button *const order;
    RecordRows<ThreadRow> *const rows;
    QList<Shared<EmailThread>> shownThreads;
    QString selected;
};
