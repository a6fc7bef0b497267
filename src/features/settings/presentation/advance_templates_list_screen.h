#pragma once
// The forms with which shows are advanced.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/advance_template.h"

#include <QWidget>

class AdvanceTemplateRow;
class EmptyState;
class Pill;
template<class Row> class RecordCards;

class AdvanceTemplatesListScreen : public QWidget {
public:
    explicit AdvanceTemplatesListScreen(Scope &scope);

private:
    void show(const QList<Shared<AdvanceTemplate>> &forms);
    void openEditor(const Shared<AdvanceTemplate> &form); // none for a new one
    void duplicate(const AdvanceTemplate &form);
    Task<> remove(Shared<AdvanceTemplate> form);

    Scope &scope;
    Pill *badge;
    EmptyState *absence;
    RecordCards<AdvanceTemplateRow> *rows;
};
