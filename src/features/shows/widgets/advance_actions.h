#pragma once
// What users do with the advance of a show. These functions tell by themselves what goes wrong.
#include "core/async/task.h"
#include "features/shows/domain/advance.h"
#include "features/shows/widgets/change_show.h"

// By e-mail, with a link to its form on the web, once the web service has that.
Task<> askVenue(Scope &scope, QWidget *screen, ShowPlace show);
Task<> lookForAnswers(Scope &scope, QWidget *screen, ShowPlace show);
Task<> takeAnswers(Scope &scope, QWidget *screen, ShowPlace show, QList<AdvanceAnswer> answers); // as they were seen
// As agreed. The user is asked first whether he overrules answers that differ.
Task<> lockAdvance(Scope &scope, QWidget *screen, ShowPlace show, QList<AdvanceAnswer> overruled = {});
Task<> unlockAdvance(Scope &scope, QWidget *screen, ShowPlace show);
Task<> pickTemplate(Scope &scope, QWidget *screen, ShowPlace show, Shared<AdvanceTemplate> chosen);
