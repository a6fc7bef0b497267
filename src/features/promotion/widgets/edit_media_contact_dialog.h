#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

class QWidget;
struct MediaOutlet;

// Whom the press releases go to at an outlet of a tour. What the user saves is stored.
Task<> showEditMediaContactDialog(Scope &scope, QWidget *context, QString tourId, Shared<MediaOutlet> outlet);
