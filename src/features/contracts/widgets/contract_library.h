#pragma once
// The templates from which contracts are written: the built-in ones, and the user's own, which he makes here.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/contracts/domain/custom_templates.h"

class QVBoxLayout;

class ContractLibrary : public Card {
public:
    explicit ContractLibrary(Scope &scope, QWidget *parent = nullptr);

private:
    QWidget *makeSection(const ContractCategory &category);
    QWidget *makeOwnSection(const CustomTemplates &templates, const QString &category);
    QWidget *makeOwnGroup(const QString &category, const ContractGroup &group);
    void showOwn(const CustomTemplates &templates);
    Task<> preview(Shared<CustomContract> contract);
    Task<> editCategory(QString category);
    Task<> removeCategory(QString category);

    Scope &scope;
    QVBoxLayout *own;
    CustomTemplates shown;
};
