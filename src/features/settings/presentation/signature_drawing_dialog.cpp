#include "features/settings/presentation/signature_drawing_dialog.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/settings/presentation/signature_pad.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"

#include <QBuffer>

namespace {

QByteArray pngOf(const QImage &image) {
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return png;
}

QWidget *makeContent(const CustomAppDialog::Closer<QByteArray> &close) {
    auto *pad = new SignaturePad;
    auto *clear = new Button(
        "Clear Canvas", {.kind = ButtonKind::outlined, .icon = AppIcon::refresh, .minimumHeight = ButtonHeight::main});
    auto *save =
        new Button("Save Signature", {.kind = ButtonKind::filled, .weight = 700, .minimumHeight = ButtonHeight::main});
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::l);
    column->addWidget(
        new TextLabel("Draw your signature in the box below. It will be used to automatically sign your contracts.",
                      {.alignment = Qt::AlignCenter}));
    column->addWidget(pad);
    auto *buttons = new WrapLayout(nullptr, {Space::m, Space::s}, Qt::AlignHCenter);
    buttons->addWidget(clear);
    buttons->addWidget(save);
    column->addLayout(buttons);
    close.holdsInput([pad] { return !pad->isEmpty(); });
    QObject::connect(clear, &Button::clicked, pad, &SignaturePad::clear);
    QObject::connect(save, &Button::clicked, pad, [pad, close] {
        if (pad->isEmpty()) return showSnackBar({.text = "Please draw your signature first.", .context = pad});
        close(pngOf(pad->picture()));
    });
    return content;
}

} // namespace

Task<std::optional<QByteArray>> showSignatureDrawingDialog(QWidget *context) {
    return CustomAppDialog::show<QByteArray>(
        context, {.badge = AppIcon::signature, .title = "Draw Your Signature", .maxWidth = 600}, &makeContent);
}
