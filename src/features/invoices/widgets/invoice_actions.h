#pragma once
// What can be done with invoices that are stored. The screen is that in which the user is asked and told; it may outlive
// the card on which he clicked. An invoice that is gone meanwhile is left alone.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/papers/domain/tour_papers.h"

class QWidget;

Task<> previewInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey invoice);
Task<> downloadInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey invoice);
Task<> emailInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey invoice);
Task<> deleteInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey invoice);

Task<> emailAllInvoices(Scope &scope, QWidget *screen, QString tourId); // that were not issued yet
