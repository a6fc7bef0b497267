#pragma once
// What users do with a tour's contracts. They tell what became of it, and go on when the screen that began them is gone.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/papers/domain/tour_papers.h"

class QWidget;

Task<> previewContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);
Task<> downloadContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);
Task<> editContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);
Task<> signContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract); // with the stored signature
Task<> emailContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);
Task<> deleteContract(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);

Task<> emailAllContracts(Scope &scope, QWidget *screen, QString tourId); // that were not issued yet
