#pragma once
// The contracts that the application can write, by category and sub-category: those of assets/contracts/catalogue.json,
// and the user's own.
#include "core/values/records.h"

#include <array>

enum class FieldType { Text, TextArea, Date, DateRange, MultiDate, Number, Address };
constexpr auto namesOf(FieldType) {
    return std::array{"text", "textarea", "date", "daterange", "multi_date", "number", "address"};
}

struct ContractField { // that the user fills in
    QString key;       // stands as [KEY] in the text
    QString label;
    FieldType type = FieldType::Text;
    bool required = false;

    static ContractField fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ContractField &) const = default;
};

struct ContractTemplate {
    QString name;
    QString description;
    QString file;            // of a built-in one, see templateText()
    QString content;         // of the user's own
    bool manualOnly = false; // offered only to a recipient who is typed by hand
    QList<ContractField> fields;

    bool isOwn() const { return file.isEmpty(); }
    static ContractTemplate fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ContractTemplate &) const = default;
};

struct ContractSubCategory {
    QString name;
    QList<ContractTemplate> documents;

    static ContractSubCategory fromMap(const Json &map);
    bool operator==(const ContractSubCategory &) const = default;
};

struct ContractCategory {
    QString name;
    QList<ContractSubCategory> subCategories;

    static ContractCategory fromMap(const Json &map);
    bool operator==(const ContractCategory &) const = default;
};
using ContractCategories = QList<ContractCategory>;

const ContractCategories &builtInContracts();

// Whom a contract is for decides what he is offered: the built-in ones, then the user's own, which may stand in a category
// of the same name. An own category is there even while it is empty.
ContractCategories offeredContracts(const ContractCategories &own, bool toManualEntry);

// Of a built-in contract; empty when it has none.
QString templateText(const QString &file);

// For the user who chooses a built-in one. It isn't for the client, who would read it below the signatures.
inline const QString noLegalAdvice = "This is no legal advice. Have a lawyer check it before you rely on it.";
