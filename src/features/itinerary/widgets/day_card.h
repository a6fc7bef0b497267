#pragma once
// One day in the itinerary list. It shows its latest row in place: an open note, the focus and the menu stay.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/itinerary/domain/day_row.h"
#include "features/itinerary/widgets/day_screens.h"

#include <QTimer>

class Button;
class DayHandle;
class ItineraryNoteField;
class Pill;
class TextLabel;

class DayCard : public Card {
public:
    struct Grips { // by which the list lets it be moved
        std::function<void(DayCard *card, QPoint pointer)> grabbed;
        std::function<void(qint64 day)> pickedUp; // by keyboard
    };
    DayCard(Scope &scope, QString tourId, const DayScreens &screens, Grips grips, const DayRow &row);

    void setRow(const DayRow &row);
    void setReadOnly(bool on);
    enum class Mark { None, Carried, Target };
    void mark(Mark mark, std::optional<qint64> target = {}); // the day whose place it would take
    qint64 day() const { return row.day; }

protected:
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    struct Form {
        bool isWide = false, hasHandle = false;
        bool operator==(const Form &) const = default;
    };
    Form wantedForm() const;
    void makeShowParts();
    void showParts();
    void showPapers();
    void openMenu();
    void arrange();
    void arrangeWide();
    void arrangeNarrow();
    Shared<ItineraryItem> item() const; // as it is now

    Scope &scope;
    const QString tourId;
    const DayScreens &screens;
    const Grips grips;
    DayRow row;
    std::optional<Form> form;
    bool isReadOnly = false;
    QTimer longPress;
    QPoint pressedAt;

    DayHandle *const handle;
    TextLabel *const date, *const title, *const summary;
    Pill *const activity;
    Button *const addNote;
    ItineraryNoteField *const note;
    Button *contacted = nullptr, *confirmed = nullptr, *menu = nullptr, *prepare = nullptr, *landingPage = nullptr;
    QWidget *const foot; // the two below, in one line where they fit
    QWidget *actions = nullptr, *papers = nullptr;
};
