#pragma once
// What the contact wizard does once everything is prepared.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

struct OutreachPlan {
    QString tourId;
    QString pressKit;                // the path of a file, or nothing
    std::shared_ptr<QString> sender; // see InquiryReview
};

// Opens one inquiry after the other in the user's e-mail program or web mail, and asks at the end which of them he has
// sent.
Task<> contactEachVenue(Scope &scope, QWidget *context, OutreachPlan plan);

Task<> sendTestInquiry(Scope &scope, QWidget *context, OutreachPlan plan, QString name, QString address);
