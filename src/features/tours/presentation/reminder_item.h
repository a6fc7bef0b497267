#pragma once
// One reminder in the list of a tour. A click on its text or its time changes them.
#include "core/utils/date_format.h"
#include "core/values/records.h"
#include "features/tours/domain/reminder.h"

#include <QWidget>

class AppTapArea;
class Button;
class IconButton;
class QLineEdit;
class TextLabel;

class ReminderItem : public QWidget {
public:
    struct Actions {
        std::function<void(Reminder)> edit, save, move, mark, remove;
    };
    explicit ReminderItem(Actions actions);

    void setRecord(const Shared<Reminder> &reminder);
    void refresh(const DateTime &now, const DateFormat &format); // it may be over by now

    void setEditing(bool on);
    QString text() const; // as typed while it is edited

    QWidget *buttons() const { return controls; } // to be placed behind the text

private:
    void react();

    Shared<Reminder> reminder;
    TextLabel *const title, *const time;
    AppTapArea *const titleArea, *const timeArea;
    QLineEdit *const field;
    QWidget *const controls;
    IconButton *editTime, *mark, *edit, *removal;
    bool editing = false, isDone = false;
};
