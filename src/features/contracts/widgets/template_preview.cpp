#include "features/contracts/widgets/template_preview.h"

#include "core/widgets/button.h"
#include "features/contracts/domain/contract_text.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QTextEdit>

namespace {

QString textOf(const ContractTemplate &document) {
    if (document.isOwn()) return document.content;
    const QString text = templateText(document.file);
    return text.isEmpty() ? document.description : text;
}

QTextEdit *makeText(const ContractTemplate &document) {
    auto *view = new QTextEdit;
    view->setReadOnly(true);
    view->setFrameShape(QFrame::NoFrame);
    view->viewport()->setAutoFillBackground(false);
    view->setFont(textStyle(TextRole::bodyMedium).font());
    view->setAccessibleName(document.name);
    QTextBlockFormat lines;
    lines.setLineHeight(155, QTextBlockFormat::ProportionalHeight);
    QTextCharFormat plain, placeholder;
    plain.setForeground(textStyle(TextRole::bodyMedium).color);
    placeholder.setFontWeight(QFont::Bold);
    placeholder.setForeground(AppTheme::current().selectedTab);
    placeholder.setBackground(withOpacity(AppTheme::current().primary, 0.16));
    QTextCursor cursor(view->document());
    cursor.setBlockFormat(lines);
    const QString none = "Included contract template.";
    QList<PreviewRun> runs = previewOf(textOf(document), document.name);
    if (runs.isEmpty()) runs = {{none}};
    for (const PreviewRun &run : runs)
        cursor.insertText(run.isPlaceholder ? ' ' + run.text + ' ' : run.text, run.isPlaceholder ? placeholder : plain);
    view->moveCursor(QTextCursor::Start);
    return view;
}

} // namespace

Task<std::optional<TemplateWish>> showTemplatePreview(QWidget *context, ContractTemplate document) {
    const int window = context->window()->height();
    AppDialogOptions options{.badge = AppIcon::document,
                             .title = document.name,
                             .maxWidth = 750,
                             .maxHeight = std::clamp(window * 85 / 100, 520, 900),
                             .minHeight = std::clamp(window * 60 / 100, 480, 680),
                             .contentScrolls = false};
    Button *edit = nullptr, *trash = nullptr;
    if (document.isOwn()) {
        edit = new Button("Edit",
                          {.kind = ButtonKind::outlined, .icon = AppIcon::edit, .minimumHeight = ButtonHeight::row});
        trash = new IconButton(AppIcon::trash, "Delete Contract", {.foreground = &AppTheme::error});
        options.headerActions = {edit, trash};
    }
    return CustomAppDialog::show<TemplateWish>(context, options, [&](auto close) {
        auto *text = makeText(document);
        if (edit) QObject::connect(edit, &Button::clicked, text, [close] { close(TemplateWish::Edit); });
        if (trash) QObject::connect(trash, &Button::clicked, text, [close] { close(TemplateWish::Delete); });
        return text;
    });
}
