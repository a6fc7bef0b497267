#pragma once
// A section of an advance template in its editor, with its fields.
#include "core/widgets/card.h"
#include "features/settings/domain/advance_template.h"

#include <functional>

class AdvanceFieldTile;
class Button;
class IconLabel;
class Pill;
class TextLabel;

struct AdvanceSectionActions {
    std::function<void(const AdvanceSection &section)> edit, remove, addField;
    std::function<void(const AdvanceSection &section, const AdvanceField &field)> editField, removeField;
};

class AdvanceSectionCard : public Card {
public:
    explicit AdvanceSectionCard(AdvanceSectionActions actions);
    void setRecord(const Shared<AdvanceSection> &section);

private:
    QWidget *makeHeader();
    void showFields();

    const AdvanceSectionActions actions;
    Shared<AdvanceSection> section;
    QWidget *header, *fields;
    IconLabel *icon;
    TextLabel *title, *absence;
    Pill *columns, *count;
    Button *addField;
    QHash<QString, AdvanceFieldTile *> tiles; // by the field's id
};
