#include "features/contracts/widgets/contract_library.h"

#include "core/theme/app_colors.h"
#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/contracts/widgets/category_dialog.h"
#include "features/contracts/widgets/contract_editor_dialog.h"
#include "features/contracts/widgets/template_preview.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/expandable_section.h"
#include "features/shared/widgets/tell_failure.h"

namespace {

const TextLook groupLook{.color = &AppTheme::selectedTab, .weight = 700};
const TextLook hintLook{.color = &AppTheme::hint};

QString countOf(qsizetype contracts) { return counted(contracts, "contract type"); }
QString storageKey(const QString &category) { return "custom_cat_" + category; }

template<class F> QWidget *makeRow(const QString &name, F open) {
    auto *content = new QWidget;
    auto *line = rowIn(content, Space::s);
    line->setContentsMargins(Space::s, 6, Space::s, 6);
    line->addWidget(new IconLabel(AppIcon::document, {.color = AppColors::subtleText, .size = 18}));
    line->addWidget(new TextLabel(name, {.maxLines = 1}), 1);
    auto *row = new AppTapArea(content, {.borderRadius = Radius::medium});
    row->setAccessibleName(name);
    QObject::connect(row, &AppTapArea::clicked, row, std::move(open));
    return row;
}

} // namespace

ContractLibrary::ContractLibrary(Scope &scope, QWidget *parent)
    : Card({.radius = Radius::large}, parent), scope(scope) {
    auto *column = columnIn(this, Space::m);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(new TextLabel("Contract Templates", {.role = TextRole::titleLarge}));
    column->addWidget(new TextLabel("Use standard templates or add your own.", {.color = AppColors::subtleText}));
    column->addWidget(new Divider(Qt::Horizontal, &AppTheme::divider));
    for (const ContractCategory &category : builtInContracts()) column->addWidget(makeSection(category));
    auto *place = new QWidget;
    own = columnIn(place, Space::m);
    column->addWidget(place);
    auto *add = new Button("Add custom contracts", {.kind = ButtonKind::filled, .icon = AppIcon::add});
    column->addWidget(add, 0, Qt::AlignRight);
    connect(add, &Button::clicked, this, [this] { (void)editCategory({}); });
    scope.watch(customTemplatesProvider, this, [this](const auto &templates) { showOwn(templates.value()); });
}

// ---- the built-in ones ----

QWidget *ContractLibrary::makeSection(const ContractCategory &category) {
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::xs);
    qsizetype count = 0;
    for (const ContractSubCategory &sub : category.subCategories) {
        if (count > 0) column->addSpacing(Space::m);
        count += sub.documents.size();
        column->addWidget(new TextLabel(sub.name, groupLook));
        for (const ContractTemplate &document : sub.documents)
            column->addWidget(makeRow(document.name, [this, document] { (void)showTemplatePreview(this, document); }));
    }
    return new ExpandableSection({.title = category.name, .subtitle = countOf(count), .child = content});
}

// ---- the user's own ----

void ContractLibrary::showOwn(const CustomTemplates &templates) {
    if (templates == shown) return;
    shown = templates;
    while (QLayoutItem *item = own->takeAt(0)) {
        item->widget()->hide();
        item->widget()->deleteLater(); // a click on it may have led here
        delete item;
    }
    for (const auto &category : templates.categories) own->addWidget(makeOwnSection(templates, category->name));
}

QWidget *ContractLibrary::makeOwnSection(const CustomTemplates &templates, const QString &category) {
    auto *edit = new IconButton(AppIcon::edit, "Edit Category", {.iconSize = 20});
    auto *trash =
        new IconButton(AppIcon::trash, "Delete Category", {.foreground = AppColors::errorText, .iconSize = 20});
    connect(edit, &Button::clicked, this, [this, category] { (void)editCategory(category); });
    connect(trash, &Button::clicked, this, [this, category] { (void)removeCategory(category); });
    auto *tools = new QHBoxLayout;
    tools->addStretch();
    tools->addWidget(edit);
    tools->addWidget(trash);

    auto *content = new QWidget;
    auto *column = columnIn(content, Space::xs);
    column->addLayout(tools);
    qsizetype count = 0;
    const auto groups = groupsIn(templates, category);
    for (const ContractGroup &group : groups) {
        count += group.contracts.size();
        column->addWidget(makeOwnGroup(category, group));
    }
    if (groups.isEmpty())
        column->addWidget(new TextLabel(
            "No sub-categories or contracts in this category yet. Click edit to add sub-categories.", hintLook));
    return new ExpandableSection(
        {.title = category, .subtitle = countOf(count), .child = content, .storageKey = storageKey(category)});
}

QWidget *ContractLibrary::makeOwnGroup(const QString &category, const ContractGroup &group) {
    auto *add = new IconButton(AppIcon::add, "Add contract to " + group.name, {.iconSize = 18});
    connect(add, &Button::clicked, this, [this, category, sub = group.name] {
        (void)showContractEditor(scope, this, {.category = sub, .parentCategory = category});
    });
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::xs);
    heading->addWidget(new TextLabel(group.name, groupLook));
    heading->addWidget(add);
    heading->addStretch();
    auto *place = new QWidget;
    auto *column = columnIn(place, Space::xs);
    column->addLayout(heading);
    for (const auto &contract : group.contracts)
        column->addWidget(makeRow(contract->name.isEmpty() ? "Untitled" : contract->name,
                                  [this, contract] { (void)preview(contract); }));
    if (group.contracts.isEmpty()) column->addWidget(new TextLabel("No contracts in this sub-category yet.", hintLook));
    return place;
}

Task<> ContractLibrary::preview(Shared<CustomContract> contract) {
    const QString name = contract->name.isEmpty() ? "Untitled" : contract->name;
    const auto wish = co_await showTemplatePreview(this, {.name = name, .content = contract->content});
    if (wish == TemplateWish::Edit) co_await showContractEditor(scope, this, *contract);
    if (wish != TemplateWish::Delete) co_return;
    if (co_await showConfirmationDialog(this, "Delete Contract?", "Are you sure you want to delete \"" + name + "\"?",
                                        "Delete", {.isDestructive = true}))
        co_await tellFailure(this, scope.notifier(customTemplatesProvider).edit([id = contract->id](auto latest) {
            return withoutContractTemplate(std::move(latest), id);
        }));
}

// A category stays open under its new name, and a new one begins open.
Task<> ContractLibrary::editCategory(QString category) {
    const auto renamed = [self = QPointer(this)](const QString &from, const QString &to) {
        if (!self) return;
        const bool isOpen = from.isEmpty() || ExpandableSection::wasExpanded(self, storageKey(from));
        ExpandableSection::rememberExpanded(self, storageKey(to), isOpen);
    };
    return showCategoryDialog(scope, this, category, renamed);
}

Task<> ContractLibrary::removeCategory(QString category) {
    const QString question =
        "Are you sure you want to delete category \"" + category + "\" and all contracts inside it?";
    if (co_await showConfirmationDialog(this, "Delete Category?", question, "Delete", {.isDestructive = true}))
        co_await tellFailure(this, scope.notifier(customTemplatesProvider).edit([category](auto latest) {
            return withoutCategory(std::move(latest), category);
        }));
}
