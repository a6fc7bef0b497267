#pragma once
// Writes contracts: the user says whom they are for, picks one of the catalogue and fills its form.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/contracts/providers/contract_draft_notifier.h"
#include "features/shared/widgets/custom_dropdown.h"

class Button;
class ContractFields;
class RecipientField;

class ContractCreator : public Card {
public:
    ContractCreator(Scope &scope, QString tourId, std::function<void()> close);

private:
    using Picker = CustomDropdown<QString>;
    Picker *makePicker(const QString &label, void (ContractCreator::*choose)(const QString &));
    QWidget *makeForm();
    void chooseCategory(const QString &name);
    void chooseSubCategory(const QString &name);
    void chooseDocument(const QString &place);
    void show();
    void offer(); // what there is for the choice so far
    void showDocument();
    void makeFields();
    void showTexts();
    void arrange();
    Task<> discard();
    static Task<> generate(Scope &scope, QString tourId);

    Scope &scope;
    const QString tourId;
    const std::function<void()> close;
    ContractDraft draft;             // without what is no longer offered
    QList<ContractTemplate> offered; // in the sub-category
    std::optional<ContractTemplate> shownDocument;
    FieldTexts texts; // of its fields

    RecipientField *recipients;
    Picker *const categories, *const subCategories, *const documents;
    QWidget *const formPlace;
    ContractFields *fields = nullptr;
    TextLabel *const advice, *const example, *const missing;
    Button *const create, *const cancel;
};
