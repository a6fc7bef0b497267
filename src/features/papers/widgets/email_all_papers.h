#pragma once
// "Email All": each contract or invoice of a tour that wasn't issued yet goes to its client, and counts as issued then.
#include "core/async/task.h"
#include "features/mail/domain/compose_address.h"
#include "features/papers/domain/paper_list.h"

class QWidget;

struct PaperMails {
    DocumentKind kind = DocumentKind::contract;
    PaperEntries (*find)(const Tour &tour);                                            // those that are meant
    std::function<QStringList(const PaperEntries &papers, const Tour &tour)> cautions; // told with the question
    std::function<Task<EmailDraft>(const PaperKey &paper)> write;
    std::function<Task<QString>(const PaperKey &paper)> makeFile; // its path
};
Task<> emailAllPapers(Scope &scope, QWidget *screen, QString tourId, PaperMails mails);
