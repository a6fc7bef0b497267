#pragma once
// The user's own contract templates, in categories of his own. A template names the category that it belongs to.
#include "core/values/records.h"
#include "features/contracts/domain/contract_catalogue.h"

struct CustomContract {
    QString id; // when it was made, in milliseconds
    QString name;
    QString category;       // the sub-category
    QString parentCategory; // the category
    QString content;        // HTML with [KEY]s, or plain text
    JsonObject others;

    static CustomContract fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const CustomContract &) const = default;
};

struct CustomContractCategory {
    QString name = "Custom";
    QStringList subCategories;
    JsonObject others;

    static CustomContractCategory fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const CustomContractCategory &) const = default;
};

struct CustomTemplates {
    Records<CustomContract> contracts;
    Records<CustomContractCategory> categories;
    bool operator==(const CustomTemplates &) const = default;
};

// Contracts without a group, and those whose sub-category was deleted.
inline const QString ungrouped = "Custom";

QStringList subCategoriesOf(const CustomTemplates &templates, const QString &category);

struct ContractGroup { // a sub-category with what is in it
    QString name;
    QList<Shared<CustomContract>> contracts;
    bool operator==(const ContractGroup &) const = default;
};
QList<ContractGroup> groupsIn(const CustomTemplates &templates, const QString &category);
ContractCategories contractCategories(const CustomTemplates &templates); // as the creator offers them

// The [KEY]s in a text, each once.
QList<ContractField> fieldsIn(const QString &text);

// Each contract has a category, and each category is there once: older lists may lack some.
CustomTemplates withAllCategories(CustomTemplates templates, const QString &usualName = "Custom Contracts");

// ---- changes ----

// Gives a category another name, or makes one when the former name is empty. Its contracts follow. Where one of that name
// is there already, whatever its case, they are joined. The name that it has then is told by nameAmong().
CustomTemplates withCategory(CustomTemplates templates, const QString &formerName, const QString &name);
QString nameAmong(const CustomTemplates &templates, const QString &name);        // as the list has it
CustomTemplates withoutCategory(CustomTemplates templates, const QString &name); // nor its contracts

CustomTemplates withSubCategory(CustomTemplates templates, const QString &category, const QString &name);
CustomTemplates withSubCategoryRenamed(CustomTemplates templates, const QString &category, const QString &name,
                                       const QString &newName);
CustomTemplates withoutSubCategory(CustomTemplates templates, const QString &category, const QString &name);

// In place of the one with its id, if any. Its category and sub-category are made when they aren't there.
CustomTemplates withContractTemplate(CustomTemplates templates, const CustomContract &contract);
CustomTemplates withoutContractTemplate(CustomTemplates templates, const QString &id);
