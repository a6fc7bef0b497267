#pragma once
#include <QStringList>

#include <functional>

class QWidget;

// A row to tick for each option. Those that are ticked stand in `chosen`, in the order in which they were; it must live
// as long as the rows.
QWidget *checkRows(const QStringList &options, QStringList &chosen, std::function<void()> onChanged);
