#pragma once
// A tour's booking inquiries as sendMany() takes them.
#include "features/inquiries/domain/open_inquiries.h"
#include "features/mail/providers/mail_sending.h"

MailItem itemOf(const Inquiry &inquiry);
ManyMails inquiryMails(Scope &scope, const QString &tourId, const QList<Inquiry> &inquiries);
