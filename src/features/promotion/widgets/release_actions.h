#pragma once
// What users do with a tour's press releases. They tell what became of it, and go on when the screen that began them is
// gone.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/papers/domain/tour_papers.h"

class QWidget;

Task<> previewRelease(Scope &scope, QWidget *screen, QString tourId, PaperKey release);
Task<> editRelease(Scope &scope, QWidget *screen, QString tourId, PaperKey release);
Task<> downloadRelease(Scope &scope, QWidget *screen, QString tourId, PaperKey release);
Task<> deleteRelease(Scope &scope, QWidget *screen, QString tourId, PaperKey release);
