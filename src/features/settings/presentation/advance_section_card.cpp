#include "features/settings/presentation/advance_section_card.h"

#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tile_layout.h"
#include "core/widgets/wrap_layout.h"
#include "features/settings/presentation/advance_template_dialogs.h"
#include "features/settings/presentation/section_icons.h"

namespace {

constexpr int narrowestField = 260;

Button *makeAction(AppIcon icon, const QString &toolTip, ThemeColor color = &AppTheme::hint) {
    return new IconButton(icon, toolTip, {.foreground = color, .iconSize = 16, .minimumHeight = ButtonHeight::row});
}

} // namespace

class AdvanceFieldTile : public Card {
public:
    AdvanceFieldTile(const std::function<void(const AdvanceField &)> &edit,
                     const std::function<void(const AdvanceField &)> &remove)
        : Card({.background = AppColors::elevatedCardBackground, .radius = Radius::medium}),
          icon(new IconLabel(AppIcon::textField, {.color = &AppTheme::hint, .size = 18})),
          label(new TextLabel({}, {.weight = 500, .maxLines = 1})),
          type(new Pill) {
        auto *row = rowIn(this, Space::s);
        row->setContentsMargins(Space::m, Space::xs, Space::xs, Space::xs);
        row->addWidget(icon);
        row->addWidget(label, 1);
        row->addWidget(type);
        auto *editing = makeAction(AppIcon::edit, "Edit Field");
        auto *removing = makeAction(AppIcon::trash, "Delete Field", AppColors::errorText);
        row->addWidget(editing);
        row->addWidget(removing);
        connect(editing, &Button::clicked, this, [this, edit] { edit(*field); });
        connect(removing, &Button::clicked, this, [this, remove] { remove(*field); });
    }
    void show(const Shared<AdvanceField> &shown) {
        field = shown;
        const AdvanceFieldType &kind = fieldTypeOf(field->type);
        icon->setIcon(kind.icon);
        label->setText(field->label);
        type->setText(kind.badge);
        type->updateGeometry();
    }

private:
    Shared<AdvanceField> field;
    IconLabel *const icon;
    TextLabel *const label;
    Pill *const type;
};

AdvanceSectionCard::AdvanceSectionCard(AdvanceSectionActions wanted)
    : actions(std::move(wanted)),
      fields(new QWidget),
      absence(new TextLabel("No fields added yet to this section", {.color = &AppTheme::hint})),
      addField(new Button("Add Field", {.kind = ButtonKind::text, .icon = AppIcon::add})) {
    auto *column = columnIn(this, Space::m);
    column->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    column->addWidget(header = makeHeader());
    column->addWidget(absence);
    column->addWidget(fields);
    column->addWidget(addField, 0, Qt::AlignLeft);
    connect(addField, &Button::clicked, this, [this] { actions.addField(*section); });
}

QWidget *AdvanceSectionCard::makeHeader() {
    title = new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 2});
    columns = new Pill;
    count = new Pill;
    auto *place = new QWidget;
    auto *row = rowIn(place, Space::m);
    row->addWidget(icon = new IconLabel(AppIcon::listView, {.color = &AppTheme::selectedTab}), 0, Qt::AlignTop);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(Space::xs);
    texts->addWidget(title);
    auto *badges = new WrapLayout(nullptr, {Space::s, Space::xs});
    badges->addWidget(columns);
    badges->addWidget(count);
    texts->addLayout(badges);
    row->addLayout(texts, 1);
    auto *editing = makeAction(AppIcon::edit, "Edit Section");
    auto *removing = makeAction(AppIcon::trash, "Delete Section", AppColors::errorText);
    row->addWidget(editing, 0, Qt::AlignTop);
    row->addWidget(removing, 0, Qt::AlignTop);
    connect(editing, &Button::clicked, this, [this] { actions.edit(*section); });
    connect(removing, &Button::clicked, this, [this] { actions.remove(*section); });
    return place;
}

void AdvanceSectionCard::setRecord(const Shared<AdvanceSection> &record) {
    if (section == record) return;
    section = record;
    icon->setIcon(sectionIcon(section->iconName));
    title->setText(section->title);
    columns->setText(counted(section->columns, "Column"));
    count->setText(counted(section->fields.size(), "Field"));
    showFields();
}

void AdvanceSectionCard::showFields() {
    auto known = std::exchange(tiles, {});
    QList<AdvanceFieldTile *> shown;
    for (const auto &field : section->fields) {
        AdvanceFieldTile *tile = known.take(field->id);
        if (!tile)
            tile = new AdvanceFieldTile([this](const AdvanceField &field) { actions.editField(*section, field); },
                                        [this](const AdvanceField &field) { actions.removeField(*section, field); });
        tile->show(field);
        tiles.insert(field->id, tile);
        shown << tile;
    }
    for (AdvanceFieldTile *gone : std::as_const(known)) {
        passFocus(gone, shown.value(0));
        gone->hide();
        gone->deleteLater();
    }
    delete fields->layout();
    auto *layout = new TileLayout(fields, {.minimumWidth = narrowestField,
                                           .maximumColumns = section->columns == 1 ? 1 : 2,
                                           .spacing = Space::s,
                                           .runSpacing = Space::s});
    QWidget *before = lastTabStop(header);
    for (AdvanceFieldTile *tile : shown) {
        layout->addWidget(tile);
        before = continueTabOrder(before, tile);
    }
    setTabOrder(before, addField);
    fields->setVisible(!shown.isEmpty());
    absence->setVisible(shown.isEmpty());
}
