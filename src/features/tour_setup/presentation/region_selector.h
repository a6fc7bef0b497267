#pragma once
#include "core/async/task.h"

#include <QStringList>

#include <optional>

class QWidget;

// Asks for states or provinces of a country; in the order in which they were ticked.
Task<std::optional<QStringList>> selectRegions(QWidget *context, QString country);
