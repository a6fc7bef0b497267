#pragma once
// What the user is asked and told around the sending of inquiries.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/inquiries/domain/inquiry_report.h"

class QWidget;

// Before a sending: who may have got an inquiry that nobody knows of for sure. They get no other one while the user
// leaves that open.
Task<> clearUpEarlierInquiries(Scope &scope, QWidget *context, QString tourId);

// After one: which of these e-mails went out. What the user says is stored. None when he leaves it open, else the keys
// of the venues.
Task<std::optional<QStringList>> askWhichWereSent(Scope &scope, QWidget *context, QString tourId, QString question,
                                                  QList<Inquiry> inquiries);

// Who got none, and why. True: try again with them.
Task<bool> showUnsent(QWidget *context, InquiryReport report);
