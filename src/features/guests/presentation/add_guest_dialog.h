#pragma once
// Invites a guest: who that is, the password of the new account, its rights and tours, and then the invitation.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

Task<> addGuest(Scope &scope, QWidget *context);
