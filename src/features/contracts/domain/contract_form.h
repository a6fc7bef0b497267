#pragma once
// What the user enters for a contract, and what the tour and its recipients fill in for him.
#include "core/utils/typed_number.h"
#include "features/contracts/domain/contract_catalogue.h"
#include "features/papers/domain/recipient.h"

struct ContractForm {
    QHash<QString, QString> texts;     // by the fields' keys; also those of other contracts, which are shown again
    QHash<QString, QString> prefilled; // what was filled in for the recipient before
    static ContractForm fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ContractForm &) const = default;
};

// Fills what is empty, and takes the place of what was filled in for another recipient, also within a longer text. What
// the user has written, or has emptied, stays.
ContractForm prefilledForm(ContractForm form, const QList<ContractField> &fields, const Recipient &recipient,
                           const Tour &tour);
ContractForm withEmptiedFilled(ContractForm form); // the next time: another contract begins

bool holdsTypedText(const ContractForm &form); // not only what was filled in

// The labels of required fields that are empty, and of numbers that can't be read.
QStringList missingFields(const ContractForm &form, const QList<ContractField> &fields);
NumberKind kindOfNumber(const ContractField &field);

JsonObject valuesOf(const ContractForm &form, const QList<ContractField> &fields); // as a contract keeps them

// Dates stand in the texts of their fields: "2026-03-01", "2026-03-01 to 2026-03-04" or "2026-03-01, 2026-03-04".
QList<QDate> datesIn(const QString &text, FieldType type);
QString textOfDates(const QList<QDate> &dates, FieldType type);
