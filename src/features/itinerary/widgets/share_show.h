#pragma once
// The public page of a confirmed show: its description, its link and how to tell others of it. It is the content of a
// dialog of its own, and a part of the day's dialog.
#include "core/state/scope.h"
#include "features/tours/domain/itinerary.h"

class QWidget;

QWidget *makeShareShow(Scope &scope, const QString &tourId, const ItineraryItem &day);
void showLandingPageOptions(Scope &scope, QWidget *context, const QString &tourId, const ItineraryItem &day);
