#pragma once
// What users do with the venue of one day by e-mail.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// "Inquire via Email". Asks afterwards whether the venue counts as contacted.
Task<> inquireViaEmail(Scope &scope, QWidget *screen, QString tourId, qint64 day);

// Confirms a show after asking whether its venue is to be told by e-mail; takes a confirmation back without that.
Task<> confirmShow(Scope &scope, QWidget *screen, QString tourId, qint64 day);
