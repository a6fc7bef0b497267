#pragma once
// Chooses the dates of a tour: a range, single days, or a weekly rule within a range.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour_details.h"

#include <QWidget>

#include <functional>

class AppInfoBox;
class AppTapArea;
class Button;
class TextLabel;
template<class T> class CustomDropdown;

class TourDatesField : public QWidget {
public:
    struct Spec {
        TourDates dates;
        bool onlyAhead = false;                                                      // no days that are over
        bool required = false;                                                       // a star follows the label
        bool explainsModes = false;                                                  // behind a button below them
        std::function<void(const TourDates &)> onChanged = [](const TourDates &) {}; // by the user
    };
    TourDatesField(Scope &scope, Spec spec);
    const TourDates &dates() const { return chosen; }
    void set(TourDates dates);             // announces nothing
    void setError(const QString &message); // shown until other dates are chosen

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeModes();
    QWidget *makeBox();
    QWidget *makeWarning();
    QWidget *makeRule();
    QWidget *makeWeekdays();
    void choose(TourDates dates);
    Task<> pick();

    Scope &scope;
    const Spec spec;
    TourDates chosen;
    QList<Button *> modes, weekdays;
    AppTapArea *box;
    TextLabel *label, *text, *error;
    AppInfoBox *ruleResult;
    QWidget *warning, *rule;
    CustomDropdown<int> *frequency;
    bool hasModeIcons = true;
};
