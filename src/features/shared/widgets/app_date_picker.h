#pragma once
// Asks for a day, several days or a range in a calendar dialog.
//     if (const auto days = co_await AppDatePicker::pickDate(this, {.initialDate = today})) move(days->first());
#include "core/async/task.h"

#include <QDate>
#include <QList>
#include <QSize>

#include <optional>

class QWidget;

struct DatePickerOptions {
    std::optional<QDate> initialDate;
    QList<QDate> initialDates; // these win
    bool multiMode = false;    // several single days
    bool rangeMode = false;    // the first and the last day; only one when no second was chosen
    QDate firstDate = QDate(1900, 1, 1);
    QDate lastDate = QDate(2101, 1, 1);
    QDate today = QDate::currentDate();
    QSize size = {325, 325}; // where there is room
    int radius = 15;         // of its corners
};

struct AppDatePicker {
    // Ascending, possibly empty; none when it was cancelled.
    static Task<std::optional<QList<QDate>>> pickDate(QWidget *context, DatePickerOptions options = {});
    static QSize roomySize(const QWidget *context); // for a calendar that is all there is to look at
};
