#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// Before inquiries are sent: asks which venues got one of which nobody knows for sure. They get no other one while the
// user leaves that open.
Task<> clearUpEarlierInquiries(Scope &scope, QWidget *context, QString tourId);
