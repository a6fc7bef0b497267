#pragma once
// The status of a contract or an invoice on its card. A click asks what has become of it and stores the answer.
#include "core/widgets/button.h"
#include "features/papers/domain/paper_status.h"
#include "features/tours/providers/tour_notifier.h"

// The name is the invoice's number, or the title of a contract or release. True when an answer was stored; a failure is
// told.
Task<bool> askForPaperStatus(Scope &scope, QWidget *context, QString tourId, PaperKey paper, QString name);

class PaperStatusChip : public Button {
public:
    explicit PaperStatusChip(QWidget *parent = nullptr);
    void setStatus(PaperStatus status, DocumentKind kind);
};
