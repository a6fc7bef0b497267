#pragma once
// The day's times, contacts and notes, as the form of the advance asks for them.
#include "features/shows/widgets/advance_actions.h"

#include <QWidget>

class AppInfoBox;
class ReadOnlyGuard;

class AdvanceSchedule : public QWidget {
public:
    AdvanceSchedule(Scope &scope, ShowPlace show);
    void tell(const ShowSchedule &show, bool isReadOnly);

private:
    QWidget *makeForm(const AdvanceTemplate &form);
    QWidget *makeSection(const AdvanceSection &section);
    QWidget *makeField(const AdvanceField &field);

    Scope &scope;
    const ShowPlace place;
    std::optional<JsonObject> shown; // the form
    AppInfoBox *const hint;          // that they are locked, or open again
    ReadOnlyGuard *fields = nullptr, *notes = nullptr;
};
