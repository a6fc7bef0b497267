#include "features/shared/widgets/edit_link_dialog.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/shared/domain/link_address.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/delta_edit.h"

#include <QVBoxLayout>

namespace {

// The answer is an address, or empty to take the link away.
QWidget *makeContent(const QString &present, const CustomAppDialog::Closer<QString> &close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::xl);
    auto *field = new TextField({.label = "Web or email address", .text = present, .icon = AppIcon::link});
    auto *buttons = new QHBoxLayout;
    buttons->setSpacing(Space::s);
    auto *remove = new Button("Remove Link", {.kind = ButtonKind::text, .foreground = AppColors::errorText});
    auto *save = new Button("Save");
    close.holdsInput([=] { return field->text() != present; });
    buttons->addWidget(remove);
    buttons->addStretch();
    buttons->addWidget(save);
    column->addWidget(field);
    column->addLayout(buttons);
    remove->setVisible(!present.isEmpty());

    const auto submit = [=] {
        const QString address = linkAddress(field->text());
        if (isSafeLink(address))
            close(address);
        else
            field->setError("Enter a web address or an email address.");
    };
    QObject::connect(field, &TextField::submitted, content, submit);
    QObject::connect(field, &TextField::textEdited, content, [=] { field->setError({}); });
    QObject::connect(save, &Button::clicked, content, submit);
    QObject::connect(remove, &Button::clicked, content, [=] { close(QString()); });
    return content;
}

} // namespace

Task<> editLink(QWidget *context, DeltaEdit *edit) {
    const QPointer<DeltaEdit> editor(edit);
    const EditorQuestion question(edit);
    const bool isChosen = editor->textCursor().hasSelection();
    editor->selectLink();
    const QString present = editor->selectedText().link;
    const auto address =
        co_await CustomAppDialog::show<QString>(context, {.badge = AppIcon::link, .title = "Link", .maxWidth = 440},
                                                [&](const auto &close) { return makeContent(present, close); });
    if (!editor) co_return;
    if (address) editor->setLink(*address);
    if (!address && isChosen) co_return;
    QTextCursor cursor = editor->textCursor();
    cursor.setPosition(cursor.selectionEnd()); // the next key would erase the link
    editor->setTextCursor(cursor);
}
