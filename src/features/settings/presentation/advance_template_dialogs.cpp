#include "features/settings/presentation/advance_template_dialogs.h"

#include "core/theme/app_colors.h"
#include "core/theme/app_style.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tile_layout.h"
#include "core/widgets/tool_tip.h"
#include "features/settings/presentation/section_icons.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/dialog_buttons.h"

#include <QAbstractButton>
#include <QButtonGroup>

namespace {

const AdvanceFieldType fieldTypes[] = {
    {"text", "Short Text", "Text", AppIcon::textField},
    {"multiline", "Long Text (Multiline)", "Long Text", AppIcon::document},
    {"time", "Time Picker", "Time", AppIcon::clock},
    {"date", "Calendar Date", "Date", AppIcon::calendar},
};

// ---- sections

class IconChoice : public QAbstractButton {
public:
    explicit IconChoice(const SectionIcon &choice) : icon(choice.icon) {
        setCheckable(true);
        setCursor(Qt::PointingHandCursor);
        setFocusPolicy(Qt::StrongFocus);
        setProperty(cornerRadiusProperty, Radius::medium);
        nameControl(this, choice.meaning);
    }
    QSize sizeHint() const override { return {scaled(44), scaled(44)}; }

protected:
    void paintEvent(QPaintEvent *) override {
        const AppTheme &theme = AppTheme::current();
        QPainter painter(this);
        paintBox(painter, rect(),
                 {.fill = isChecked()    ? withOpacity(theme.primary, 0.15)
                          : underMouse() ? withOpacity(theme.onSurface, 0.06)
                                         : AppColors::elevatedCardBackground(),
                  .border = isChecked() ? theme.primary : theme.divider,
                  .radius = Radius::medium});
        const double side = scaled(20);
        paintIcon(painter, icon, {(width() - side) / 2, (height() - side) / 2, side, side},
                  isChecked() ? theme.selectedTab : theme.hint);
    }

private:
    const AppIcon icon;
};

class IconPicker : public QWidget {
public:
    explicit IconPicker(const std::optional<QString> &chosen) {
        auto *tiles = new TileLayout(this, {.minimumWidth = 44, .maximumColumns = 12, .spacing = 8, .runSpacing = 8});
        for (const SectionIcon &each : sectionIcons()) {
            auto *choice = new IconChoice(each);
            group.addButton(choice);
            tiles->addWidget(choice);
            choice->setChecked(chosen == QString(each.name));
        }
    }
    std::optional<QString> chosen() const {
        const int place = int(group.buttons().indexOf(group.checkedButton()));
        return place < 0 ? std::nullopt : std::optional(QString(sectionIcons()[place].name));
    }

private:
    QButtonGroup group;
};

QWidget *makeSectionForm(const std::optional<AdvanceSection> &given,
                         const CustomAppDialog::Closer<AdvanceSection> &close) {
    const AdvanceSection section = given.value_or(AdvanceSection::create({}));
    auto *title =
        new TextField({.label = "Section Title", .hint = "e.g. Hospitality, Technical", .text = section.title});
    auto *columns = new CustomDropdown<qint64>(
        {.value = section.columns, .items = {{1, "1 Column"}, {2, "2 Columns"}}, .hint = "Layout Columns"});
    auto *icons = new IconPicker(section.iconName);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    auto *confirm = new Button(given ? "Save Changes" : "Add Section", {.kind = ButtonKind::filled});
    confirm->setDefault(true);
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::l);
    column->addWidget(title);
    column->addWidget(columns);
    column->addWidget(new TextLabel("Section Icon", {.role = TextRole::bodySmall, .color = AppColors::subtleText}));
    column->addWidget(icons);
    column->addLayout(dialogButtons({cancel, confirm}));

    const auto edited = [=] {
        AdvanceSection edited = section;
        edited.title = title->text().trimmed();
        edited.columns = columns->value().value_or(section.columns);
        if (const auto icon = icons->chosen()) edited.iconName = icon;
        return edited;
    };
    close.holdsInput([=] { return edited() != section; });
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    QObject::connect(confirm, &Button::clicked, content, [close, edited] { close(edited()); });
    return content;
}

// ---- fields

QWidget *makeFieldForm(const std::optional<AdvanceField> &given, const CustomAppDialog::Closer<AdvanceField> &close) {
    const AdvanceField field = given.value_or(AdvanceField::create({}, "text"));
    auto *label = new TextField(
        {.label = "Field Label", .hint = given ? QString() : "e.g. Wifi Password, Parking Info", .text = field.label});
    QList<DropdownItem<QString>> types;
    for (const AdvanceFieldType &type : fieldTypes) types << DropdownItem<QString>{type.stored, type.choice};
    auto *type = new CustomDropdown<QString>({.value = field.type, .items = types, .hint = "Field Type"});
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    auto *confirm = new Button(given ? "Save Changes" : "Add Field", {.kind = ButtonKind::filled});
    confirm->setDefault(true);
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::l);
    column->addWidget(label);
    column->addWidget(type);
    column->addLayout(dialogButtons({cancel, confirm}));

    const auto edited = [=] {
        AdvanceField edited = field;
        edited.label = label->text().trimmed();
        edited.type = type->value().value_or(field.type);
        return edited;
    };
    const auto allow = [=] { confirm->setEnabled(!label->text().trimmed().isEmpty()); };
    allow();
    close.holdsInput([=] { return edited() != field; });
    QObject::connect(label, &TextField::textChanged, content, allow);
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    QObject::connect(confirm, &Button::clicked, content, [close, edited] { close(edited()); });
    return content;
}

} // namespace

const AdvanceFieldType &fieldTypeOf(const QString &stored) {
    const auto *known = std::ranges::find(fieldTypes, stored, &AdvanceFieldType::stored);
    return known == std::end(fieldTypes) ? fieldTypes[0] : *known;
}

Task<std::optional<AdvanceSection>> askForSection(QWidget *context, std::optional<AdvanceSection> section) {
    const AppDialogOptions options{.badge = sectionIcon(section ? section->iconName : std::nullopt),
                                   .title = section ? "Edit Section" : "Add Section",
                                   .maxWidth = 500};
    return CustomAppDialog::show<AdvanceSection>(
        context, options, [&section](const auto &close) { return makeSectionForm(section, close); });
}

Task<std::optional<AdvanceField>> askForField(QWidget *context, std::optional<AdvanceField> field) {
    const AppDialogOptions options{
        .badge = AppIcon::textField, .title = field ? "Edit Field" : "Add Field", .maxWidth = 500};
    return CustomAppDialog::show<AdvanceField>(context, options,
                                               [&field](const auto &close) { return makeFieldForm(field, close); });
}
