#include "features/contracts/widgets/contract_editor_dialog.h"

#include "core/async/clock.h"
#include "core/async/on_worker.h"
#include "core/platform/file_dialogs.h"
#include "core/platform/platform_error.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/contracts/domain/contract_text.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/email_template_input.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/text_controller.h"
#include "features/shared/widgets/toasts.h"
#include "features/work/widgets/kept_input.h"

#include <QFile>
#include <QFileInfo>

namespace {

constexpr qint64 largestText = 2'000'000; // bytes

QString textIn(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw PlatformError(file.errorString());
    const QByteArray content = file.read(largestText + 1);
    if (file.error() != QFile::NoError) throw PlatformError(file.errorString()); // half of it may lack a clause
    if (content.size() > largestText) throw PlatformError("it is too large for a contract");
    if (!content.isValidUtf8()) throw PlatformError("it is not UTF-8 text. Save it as \"UTF-8\" in your text editor.");
    const QString text = QString::fromUtf8(content);
    if (text.contains(QChar::Null)) throw PlatformError("it holds no text");
    if (text.trimmed().isEmpty()) throw PlatformError("it is empty");
    // As the editor shows it: what a contract says in plain text is read as markdown. A page keeps the numbers of clauses.
    return htmlOf(hasParagraphElement(text) ? readPasted(text) : readStored(text));
}

class ContractEditor : public QWidget {
public:
    using Close = CustomAppDialog::Closer<bool>;
    ContractEditor(Scope &scope, QWidget *context, CustomContract edited, Close closer)
        : scope(scope),
          contract(std::move(edited)),
          id(contract.id.isEmpty() ? QString::number(scope.read(clockProvider)->instant().milliseconds())
                                   : contract.id),
          close(std::move(closer)),
          text(new TextController(contract.content, this)),
          name(new TextField({.label = "Contract Name", .text = contract.name, .required = true})) {
        auto *import = new Button("Import from File", {.kind = ButtonKind::text, .icon = AppIcon::importFile});
        auto *save = new Button(contract.id.isEmpty() ? "Save Contract" : "Save Changes",
                                {.kind = ButtonKind::filled, .minimumHeight = ButtonHeight::main});
        auto *input = new EmailTemplateInput(
            scope, *text,
            {.variables = commonPlaceholders(), .expand = true, .placeholder = "Compose a contract template..."});
        input->setFixedHeight(std::clamp(context->window()->height() * 36 / 100, 200, 340));
        auto *heading = new QHBoxLayout;
        heading->addWidget(new TextLabel("Contract Template Content", {.weight = 700}), 1);
        heading->addWidget(import);
        auto *column = columnIn(this, Space::m);
        column->addWidget(name);
        column->addLayout(heading);
        column->addWidget(input);
        column->addSpacing(Space::s);
        column->addWidget(save);
        connect(import, &Button::clicked, this, [this, import] { (void)import->busyWhile(importFile()); });
        connect(save, &Button::clicked, this, [this, save] { (void)save->busyWhile(store()); });
        connect(name, &TextField::textEdited, this, [this] { name->setError({}); });
        close.holdsInput([this] { return isChanged(); });
        const QString place = contract.parentCategory + '/' + contract.category;
        keepInput(scope, close, this, "contract template/" + (contract.id.isEmpty() ? place : contract.id),
                  {name, {"Content", text}});
    }

private:
    bool isChanged() const { return name->text() != contract.name || text->text() != contract.content; }

    Task<> importFile() {
        const auto path =
            co_await scope.read(fileDialogsProvider)
                ->openOne({.title = "Import a Contract", .extensions = {"txt", "html", "htm", "md", "json"}});
        if (path) co_await tellFailure(this, take(*path), QFileInfo(*path).fileName() + " can't be imported: ");
    }
    Task<> take(QString path) {
        text->setText(co_await onWorker([path] { return textIn(path); }));
        if (name->text().isEmpty()) name->setText(QFileInfo(path).completeBaseName());
    }

    Task<> store() {
        const QString title = name->text().trimmed();
        if (title.isEmpty()) {
            name->setError("A contract needs a name.");
            co_return showSnackBar({.text = "Contract name is required to save contract.",
                                    .background = &AppTheme::error,
                                    .context = this});
        }
        CustomContract saved = contract;
        saved.name = title;
        saved.content = text->text().trimmed();
        saved.id = id;
        const auto edit = scope.notifier(customTemplatesProvider).edit([saved](CustomTemplates latest) {
            return withContractTemplate(std::move(latest), saved);
        });
        if (!co_await tellFailure(this, edit)) co_return;
        showSnackBar({.text = "Contract \"" + title + "\" saved successfully!",
                      .background = successColor,
                      .duration = std::chrono::seconds(2),
                      .context = this});
        close(true);
    }

    Scope &scope;
    const CustomContract contract;
    const QString id; // the same at each try
    const Close close;
    TextController *const text;
    TextField *const name;
};

} // namespace

Task<bool> showContractEditor(Scope &scope, QWidget *context, CustomContract contract, bool leadsBack) {
    const bool isNew = contract.id.isEmpty();
    auto *back = leadsBack ? new IconButton(AppIcon::arrowBack, "Back to Categories") : nullptr;
    const AppDialogOptions options{.badge = isNew ? AppIcon::add : AppIcon::edit,
                                   .title = isNew ? "Add Custom Contract" : "Edit Custom Contract",
                                   .subtitle = contract.category,
                                   .leading = back,
                                   .maxWidth = 800};
    const auto saved = co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        auto *editor = new ContractEditor(scope, context, contract, close);
        if (back)
            QObject::connect(back, &Button::clicked, editor, [back] { CustomAppDialog::around(back)->dismiss(); });
        return editor;
    });
    co_return saved.value_or(false);
}
