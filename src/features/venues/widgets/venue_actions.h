#pragma once
// What users do with a venue from whichever list, card or table. They tell why something can't be done, and never fail.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

class QWidget;

// One that was found; it is looked up first whether it is still in business.
Task<bool> saveVenue(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);
// Whether it is meant to be saved beside another entry of its hall. Nothing is asked where there is none.
Task<bool> agreeToSaveAgain(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);
// From the saved ones. Asks first where a confirmed show or its preparation would be lost, and can be taken back.
Task<bool> deleteVenue(Scope &scope, QWidget *screen, QString tourId, QString venueKey, bool isAskedAbout = false);

// A booking inquiry, filled in from the tour's template. Asks afterwards whether the venue counts as contacted.
Task<> emailVenue(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);

Task<> lookUpLocation(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);
Task<> lookUpCapacity(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);
Task<> lookUpContact(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue);
Task<> lookUpFreeDates(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue); // of a saved one
