#pragma once
// Asks the venue for the details of the day, and shows what it answered beside one's own values.
#include "core/widgets/record_rows.h"
#include "features/shows/widgets/advance_actions.h"

class AnswerRow;
class Button;
class IconLabel;
class TextLabel;

class AdvanceAnswersView : public QWidget {
public:
    AdvanceAnswersView(Scope &scope, ShowPlace show);
    void tell(const ShowSchedule &show, bool isReadOnly);

private:
    Scope &scope;
    const ShowPlace place;
    QList<AdvanceAnswer> differing;
    IconLabel *const icon;
    TextLabel *const title, *const text;
    Button *const ask, *const look, *const takeAll;
    RecordRows<AnswerRow> *const rows;
    QWidget *const answers;
};
