#pragma once
// Where the user names a category of his own contracts, and adds, renames and deletes its sub-categories. Each step is
// stored at once; the name when he goes on or leaves.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QString>

class QWidget;

// A new category when there is no name yet. renamed: told before its contracts follow.
Task<> showCategoryDialog(Scope &scope, QWidget *context, QString category,
                          std::function<void(const QString &from, const QString &to)> renamed = {});
