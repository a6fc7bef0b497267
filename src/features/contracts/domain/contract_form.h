#pragma once
// What the user enters for a contract, and what the tour and its recipients fill in for him.
#include "core/utils/typed_number.h"
#include "features/contracts/domain/contract_catalogue.h"
#include "features/papers/domain/recipient.h"

using FieldTexts = QHash<QString, QString>; // by the fields' keys

// What the user has typed or emptied, also in other contracts, where it is shown again. Whatever asks for a recipient's
// name, address or date was typed for him alone.
struct ContractForm {
    FieldTexts texts;
    QHash<QString, FieldTexts> ofRecipients; // by their keys, "" while nobody is chosen
    static ContractForm fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ContractForm &) const = default;
};

bool isOfOwnTemplate(const ContractField &field); // its key is all that it tells
bool isOfShowDate(const QString &key);            // of a field whose form is stored
bool isOfRecipient(const ContractField &field);

// With what the tour knows in the fields that he hasn't touched. No recipient: nobody is chosen yet.
FieldTexts textsFor(const std::optional<Recipient> &recipient, const QList<ContractField> &fields,
                    const ContractForm &form, const Tour &tour);
// No text: what the tour knows shall stand there.
ContractForm withTyped(ContractForm form, const ContractField &field, const QString &recipientKey,
                       const std::optional<QString> &text);
ContractForm withoutEmptied(ContractForm form); // another contract begins

bool holdsTypedText(const ContractForm &form);

// The labels of required fields that are empty, and of numbers that can't be read.
QStringList missingFields(const FieldTexts &texts, const QList<ContractField> &fields);
NumberKind kindOfNumber(const ContractField &field);

JsonObject valuesOf(const FieldTexts &texts, const QList<ContractField> &fields); // as a contract keeps them

// Dates stand in the texts of their fields: "2026-03-01", "2026-03-01 to 2026-03-04" or "2026-03-01, 2026-03-04".
QList<QDate> datesIn(const QString &text, FieldType type);
QString textOfDates(const QList<QDate> &dates, FieldType type);
