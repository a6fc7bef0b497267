#pragma once
// "Email All Venues": one inquiry to each venue that a tour still has to write to.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

Task<> emailAllVenues(Scope &scope, QWidget *screen, QString tourId);
