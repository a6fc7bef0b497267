#pragma once
// Before papers are saved or mailed. A contract that counts as signed may still leave without the user's signature,
// because only somebody else signed it or because there is no picture. He is asked once for all of them, and for all else
// that there is to say:
//     if (!co_await askAboutSignatures(scope, this, tourId, {contract})) co_return; // he keeps them
//     if (!co_await askBeforeMailing(scope, this, tourId, {contract}, {.text = cautions.join("\n\n")})) co_return;
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

class QWidget;
struct SavedDocument;

Task<bool> askAboutSignatures(Scope &scope, QWidget *context, QString tourId, QList<Shared<SavedDocument>> contracts);

struct MailingQuestion {
    QString text = {}; // without one only missing signatures are asked about
    QString title = "Ready to Send?";
    QString answer = "Send Anyway";
};
Task<bool> askBeforeMailing(Scope &scope, QWidget *context, QString tourId, QList<Shared<SavedDocument>> contracts,
                            MailingQuestion question);
