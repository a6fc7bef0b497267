#pragma once
// What users do with the outlets of a tour's press campaign. They tell what became of it, and go on when the screen that
// began them is gone.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/promotion/domain/media_outlets.h"

class QWidget;

Task<> showOutlet(Scope &scope, QWidget *screen, QString tourId, OutletKey outlet); // what it says of itself
Task<> toggleContacted(Scope &scope, QWidget *screen, QString tourId, OutletKey outlet);
Task<> editOutletContact(Scope &scope, QWidget *screen, QString tourId, OutletKey outlet);
Task<> removeFromCampaign(Scope &scope, QWidget *screen, QString tourId, OutletKey outlet, QString confirmLabel);
Task<> emailOutlet(Scope &scope, QWidget *screen, QString tourId, OutletKey outlet);

Task<> emailAllOutlets(Scope &scope, QWidget *screen, QString tourId); // that weren't contacted yet
