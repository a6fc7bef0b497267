#pragma once
// Builds one advance template: named sections of fields. Nothing is stored before it is saved.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/advance_template.h"

#include <QWidget>

class AdvanceSectionCard;
class Pill;
class TextField;
template<class Row> class RecordCards;

class AdvanceTemplateEditorScreen : public QWidget {
public:
    explicit AdvanceTemplateEditorScreen(Scope &scope); // for what advanceTemplateEditorDataProvider holds

private:
    QWidget *makeHeader();
    QWidget *makeNameCard();
    AdvanceSectionCard *makeCard();
    Shared<AdvanceTemplate> stored() const; // none of a new one
    AdvanceTemplate edited() const;
    void keepUnsaved();
    void edit(AdvanceTemplate form);
    void showWhole(const AdvanceTemplate &form); // with its name
    void takeNews();                             // what another computer has changed meanwhile
    void remove(const AdvanceTemplate &without, const QString &what,
                const std::function<AdvanceTemplate(AdvanceTemplate)> &putBack);

    Task<> askSection(std::optional<AdvanceSection> section);
    Task<> askField(QString sectionId, std::optional<AdvanceField> field);
    Task<> save();
    void close();

    Scope &scope;
    const QString draft;    // what is not saved of it
    AdvanceTemplate form;   // as it is to be, but for its name
    AdvanceTemplate before; // as it was stored, without what was changed here
    TextField *name;
    Pill *badge, *summary;
    RecordCards<AdvanceSectionCard> *cards;
};
