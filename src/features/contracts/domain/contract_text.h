#pragma once
// The texts of contract templates. The user's own are HTML from the editor, or plain text from a file.
#include "features/contracts/domain/contract_catalogue.h"

// Every [KEY] that has a value gives way to it; what is filled in is searched for no other key.
QString filledContract(const QString &text, const JsonObject &values);

QStringList commonPlaceholders();                // which the editor of templates offers
QStringList placeholdersIn(const QString &text); // "[VENUE_NAME]" ..., each once

struct PreviewRun {
    QString text;
    bool isPlaceholder = false; // told in plain words: "Venue Name"
    bool operator==(const PreviewRun &) const = default;
};
QList<PreviewRun> previewOf(const ContractTemplate &document); // without the name with which a built-in one may begin
