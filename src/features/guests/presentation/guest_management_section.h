#pragma once
// The guests of the account: who is invited, what each may do, and how their access ends.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/guests/domain/guest.h"

#include <QWidget>

class Button;
class GuestRow;
class IconLabel;
class TextLabel;
template<class Row> class RecordCards;

class GuestManagementSection : public QWidget {
public:
    explicit GuestManagementSection(Scope &scope);

private:
    QWidget *makeHeader();
    QWidget *makeFailure();
    void show(const AsyncValue<QList<Guest>> &guests);
    void arrange();
    void select(std::optional<QList<qint64>> guestIds);
    Task<> revoke(Guest guest);
    Task<> removeSelected();

    Scope &scope;
    std::optional<QList<qint64>> selected; // in the order in which they were ticked; none: nothing is being selected
    Button *selecting, *cancelling, *removing;
    QWidget *waiting, *failure;
    IconLabel *failureSign;
    TextLabel *failureText, *absence;
    RecordCards<GuestRow> *rows;
};
