#pragma once
// One inquiry, for a last look before the user's e-mail program or web mail opens it.
#include "core/async/task.h"
#include "features/inquiries/domain/open_inquiries.h"
#include "features/mail/domain/compose_address.h"

class QWidget;
class Scope;

enum class ReviewAnswer { Send, Skip, Stop };

struct InquiryReview {
    int number = 0, count = 0;
    Inquiry inquiry;
    EmailDraft draft;
    QString provider;                // as the settings have it
    QString pressKit;                // its path
    std::shared_ptr<QString> sender; // the account that the user wants to write from; he may change it here
};
Task<ReviewAnswer> reviewInquiry(Scope &scope, QWidget *context, InquiryReview review);

QString providerLabel(const QString &provider); // "Yahoo Mail", "your default email app"
