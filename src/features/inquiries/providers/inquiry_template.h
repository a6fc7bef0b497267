#pragma once
#include "core/state/scope.h"
#include "features/inquiries/domain/inquiry_emails.h"

// The tour's booking template and the user's way to write dates, as they are now.
InquiryTemplate inquiryTemplate(Scope &scope, const Tour &tour, const QString &greetingWithoutName = "Hi there");

QList<Inquiry> inquiriesToSend(Scope &scope, const Tour &tour); // one for each e-mail
