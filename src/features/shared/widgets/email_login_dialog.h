#pragma once
// The sign-in page of a web mail. It closes by itself once the user has signed in; nothing he enters is read or kept.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/shared/domain/web_mail_login.h"

class QWidget;

Task<bool> signInToWebMail(Scope &scope, QWidget *context, WebMail mail); // false: closed before
