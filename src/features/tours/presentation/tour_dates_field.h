#pragma once
// Chooses the dates of a tour: a range, single days, or a weekly rule within a range.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour_details.h"

#include <QWidget>

class AppInfoBox;
class AppTapArea;
class Button;
class TextLabel;
template<class T> class CustomDropdown;

class TourDatesField : public QWidget {
public:
    TourDatesField(Scope &scope, TourDates dates);
    const TourDates &dates() const { return chosen; }

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeModes();
    QWidget *makeBox();
    QWidget *makeWarning();
    QWidget *makeRule();
    QWidget *makeWeekdays();
    void set(TourDates dates);
    Task<> pick();

    Scope &scope;
    TourDates chosen;
    QList<Button *> modes, weekdays;
    AppTapArea *box;
    TextLabel *label, *text;
    AppInfoBox *ruleResult;
    QWidget *warning, *rule;
    CustomDropdown<int> *frequency;
    bool hasModeIcons = true;
};
