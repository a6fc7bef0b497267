#include "features/contracts/widgets/category_dialog.h"

#include "core/theme/app_colors.h"
#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/contracts/widgets/contract_editor_dialog.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"

namespace {

constexpr int highestList = 260;

struct NamedCategory { // outlives the dialog, which may be left at any time
    QString stored, typed;
};
using Renamed = std::function<void(const QString &from, const QString &to)>;

// The name that was typed becomes the category's.
Task<> takeName(Scope &scope, std::shared_ptr<NamedCategory> category, Renamed renamed) {
    const QString from = category->stored, to = category->typed.trimmed();
    if (to.isEmpty() || to == from) co_return;
    if (renamed) renamed(from, nameAmong(scope.read(customTemplatesProvider).value(), to));
    co_await scope.notifier(customTemplatesProvider).edit([from, to](CustomTemplates latest) {
        return withCategory(std::move(latest), from, to);
    });
    category->stored = nameAmong(scope.read(customTemplatesProvider).value(), to);
}

Task<std::optional<QString>> askForName(QWidget *context, QString present) {
    const AppDialogOptions options{.badge = AppIcon::edit, .title = "Rename Sub-Category", .maxWidth = 400};
    return CustomAppDialog::show<QString>(context, options, [present](auto close) {
        auto *field = new TextField({.label = "Sub-Category Name", .text = present});
        auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
        auto *rename = new Button("Rename", {.kind = ButtonKind::filled});
        auto *content = new QWidget;
        auto *column = columnIn(content, Space::l);
        column->addWidget(field);
        column->addLayout(dialogButtons({cancel, rename}));
        const auto submit = [field, close] {
            if (const QString name = field->text().trimmed(); !name.isEmpty()) close(name);
        };
        QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
        QObject::connect(rename, &Button::clicked, content, submit);
        QObject::connect(field, &TextField::submitted, content, submit);
        field->selectAll();
        return content;
    });
}

class CategoryManager : public QWidget {
public:
    using Close = CustomAppDialog::Closer<bool>;
    CategoryManager(Scope &scope, std::shared_ptr<NamedCategory> named, Renamed renamed, Close closer)
        : scope(scope),
          category(std::move(named)),
          renamed(std::move(renamed)),
          close(std::move(closer)),
          name(new TextField(
              {.label = "Category", .hint = "Enter Category", .text = category->typed, .required = true})),
          addition(new TextField({.label = "Sub-Categories", .hint = "Enter sub-category (e.g. Hospitality)"})) {
        auto *add = new IconButton(AppIcon::addCircle, "Add Sub-Category",
                                   {.foreground = &AppTheme::primary, .minimumHeight = ButtonHeight::inText});
        addition->addTrailing(add);
        auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
        auto *save = new Button("Save", {.kind = ButtonKind::filled});
        auto *list = new QWidget;
        rows = columnIn(list);
        auto *scroller = new ScrollView(list);
        scroller->setMaximumHeight(highestList);
        auto *box = new Card({.radius = Radius::control});
        columnIn(box)->addWidget(scroller);
        auto *column = columnIn(this, Space::l);
        column->addWidget(name);
        column->addWidget(addition);
        column->addWidget(box);
        column->addLayout(dialogButtons({cancel, save}));

        connect(name, &TextField::textEdited, this, [this](const QString &text) {
            category->typed = text;
            name->setError({});
        });
        connect(add, &Button::clicked, this, [this] { (void)addSubCategory(); });
        connect(addition, &TextField::submitted, this, [this] { (void)addSubCategory(); });
        connect(cancel, &Button::clicked, this, [this] { close(); });
        connect(save, &Button::clicked, this, [this] { (void)finish(); });
        close.holdsInput([this] { return !addition->text().trimmed().isEmpty(); }); // the name is kept anyway
        scope.watch(customTemplatesProvider, this, [this](const auto &templates) { show(templates.value()); });
    }

private:
    // Sub-categories and contracts need a category to belong to.
    Task<bool> hasName(QString complaint) {
        if (category->typed.trimmed().isEmpty() && category->stored.isEmpty()) {
            name->setError("A category needs a name.");
            showSnackBar({.text = complaint, .background = &AppTheme::error, .context = this});
            co_return false;
        }
        co_return co_await tellFailure(this, takeName(scope, category, renamed));
    }

    Task<> finish() {
        if (!co_await hasName("Category / Folder name is compulsory! Please enter a category name.")) co_return;
        const QString sub = addition->text().trimmed(); // typed, and not added yet
        if (sub.isEmpty() || co_await add(sub)) close(true);
    }

    Task<bool> add(QString sub) {
        return edit([parent = category->stored, sub](CustomTemplates latest) {
            return withSubCategory(std::move(latest), parent, sub);
        });
    }

    Task<> addSubCategory() {
        const QString sub = addition->text().trimmed();
        if (sub.isEmpty() || !co_await hasName("Category name is compulsory! Please enter a category name.")) co_return;
        addition->setText({});
        if (co_await add(sub)) co_await write(sub);
    }

    Task<> write(QString sub) {
        if (!co_await hasName("Category name is compulsory! Please enter a category name.")) co_return;
        co_await showContractEditor(scope, this, {.category = sub, .parentCategory = category->stored}, true);
    }

    Task<> rename(QString sub) {
        const auto newName = co_await askForName(this, sub);
        if (newName && *newName != sub)
            co_await edit([parent = category->stored, sub, to = *newName](CustomTemplates latest) {
                return withSubCategoryRenamed(std::move(latest), parent, sub, to);
            });
    }

    Task<> remove(QString sub) {
        const QString question = "Are you sure you want to remove \"" + sub +
                                 "\"? (Existing contracts in this sub-category will be moved to Custom).";
        if (co_await showConfirmationDialog(this, "Delete Sub-Category?", question, "Delete", {.isDestructive = true}))
            co_await edit([parent = category->stored, sub](CustomTemplates latest) {
                return withoutSubCategory(std::move(latest), parent, sub);
            });
    }

    Task<bool> edit(CustomTemplatesNotifier::Change change) {
        return tellFailure(this, scope.notifier(customTemplatesProvider).edit(std::move(change)));
    }

    void show(const CustomTemplates &templates) {
        while (QLayoutItem *item = rows->takeAt(0)) {
            if (item->widget()) item->widget()->deleteLater(); // a click on it may have led here
            if (item->widget()) item->widget()->hide();
            delete item;
        }
        const QStringList declared = subCategoriesOf(templates, category->stored);
        for (const ContractGroup &group : groupsIn(templates, category->stored)) {
            if (!declared.contains(group.name)) continue;
            if (rows->count() > 0) rows->addWidget(new Divider(Qt::Horizontal));
            rows->addWidget(makeRow(group.name, int(group.contracts.size())));
        }
        if (rows->count() > 0) return;
        auto *none =
            new TextLabel("No sub-categories added yet.", {.color = &AppTheme::hint, .alignment = Qt::AlignCenter});
        none->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
        rows->addWidget(none);
    }

    QWidget *makeRow(const QString &sub, int count) {
        auto *texts = new QWidget;
        auto *lines = columnIn(texts, 2);
        lines->addWidget(new TextLabel(sub, {.weight = 600, .maxLines = 1}));
        lines->addWidget(
            new TextLabel(counted(count, "contract"), {.role = TextRole::bodySmall, .color = AppColors::subtleText}));
        auto *change = new IconButton(AppIcon::edit, "Edit Name", {.iconSize = 18});
        auto *trash = new IconButton(AppIcon::trash, "Delete", {.foreground = AppColors::errorText, .iconSize = 18});
        auto *content = new QWidget;
        auto *line = new QHBoxLayout(content);
        line->setContentsMargins(Space::m, Space::s, Space::xs, Space::s);
        line->addWidget(texts, 1);
        line->addWidget(change);
        line->addWidget(trash);
        auto *row = new AppTapArea(content);
        row->setAccessibleName("Add a contract to " + sub);
        connect(row, &AppTapArea::clicked, this, [this, sub] { (void)write(sub); });
        connect(change, &Button::clicked, this, [this, sub] { (void)rename(sub); });
        connect(trash, &Button::clicked, this, [this, sub] { (void)remove(sub); });
        return row;
    }

    Scope &scope;
    const std::shared_ptr<NamedCategory> category;
    const Renamed renamed;
    const Close close;
    TextField *const name, *const addition;
    QVBoxLayout *rows;
};

} // namespace

Task<> showCategoryDialog(Scope &scope, QWidget *context, QString name, Renamed renamed) {
    const QPointer<QWidget> screen = context;
    const auto category = std::make_shared<NamedCategory>(NamedCategory{name, name});
    const AppDialogOptions options{
        .badge = AppIcon::listView, .title = "Manage Categories & Sub-Categories", .maxWidth = 480};
    co_await CustomAppDialog::show<bool>(
        context, options, [&](auto close) { return new CategoryManager(scope, category, renamed, close); });
    co_await tellFailure(screen, takeName(scope, category, renamed)); // however it was left
}
