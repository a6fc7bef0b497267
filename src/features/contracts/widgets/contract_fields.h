#pragma once
// The fields of a contract's form. They show its texts, and tell what the user enters.
#include "core/state/scope.h"
#include "features/contracts/domain/contract_form.h"

#include <QWidget>

class TextField;

class ContractFields : public QWidget {
public:
    using OnEntered = std::function<void(const QString &key, const QString &text)>;
    ContractFields(Scope &scope, const QList<ContractField> &fields, OnEntered onEntered, QWidget *parent = nullptr);
    void show(const FieldTexts &texts);

private:
    TextField *makeField(const ContractField &field);

    Scope &scope;
    const OnEntered onEntered;
    QHash<QString, TextField *> fields; // by key
};
