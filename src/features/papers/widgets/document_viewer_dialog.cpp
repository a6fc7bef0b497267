#include "features/papers/widgets/document_viewer_dialog.h"

#include "core/async/clock.h"
#include "core/providers/pdf_service_provider.h"
#include "core/theme/paint.h"
#include "core/utils/date_format.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "features/papers/widgets/document_text.h"
#include "features/shared/domain/document_text.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/limit_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"

#include <QLabel>

namespace {

const QColor grey(0xFF757575); // paper is white in the dark, too

QSize largestSize(QSize window) {
    const int width = window.width() >= wideWindow ? 800 : window.width() * 90 / 100;
    return {width, window.height() * 85 / 100};
}

QLabel *printed(const QString &text, const QFont &font, const QColor &color, Qt::Alignment alignment = Qt::AlignLeft) {
    auto *label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setTextInteractionFlags(Qt::TextSelectableByMouse);
    label->setWordWrap(true);
    label->setAlignment(alignment);
    label->setFont(font);
    QPalette colors = label->palette();
    colors.setColor(QPalette::WindowText, color);
    label->setPalette(colors);
    return label;
}

QLabel *heading(const QString &text, Qt::Alignment alignment = Qt::AlignLeft) {
    return printed(text, TextStyle{.size = 9, .weight = 700}.font(), grey, alignment);
}

// An icon stands for a picture that can't be drawn.
class SignaturePicture : public QWidget {
public:
    explicit SignaturePicture(Task<QImage> picture) {
        setFixedHeight(70);
        setMinimumWidth(70);
        setAccessibleName("Signature");
        (void)show(std::move(picture));
    }
    QSize sizeHint() const override { return {image.isNull() ? 160 : image.width() * 70 / image.height(), 70}; }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        const QRectF box = rect();
        paintBox(painter, box, {.border = withOpacity(grey, 0.3), .borderWidth = 0.5});
        if (isMissing) paintIcon(painter, AppIcon::image, QRectF(box.center() - QPointF(14, 14), QSizeF(28, 28)), grey);
        if (image.isNull()) return;
        QRectF place(QPointF(), QSizeF(image.size()).scaled(box.size(), Qt::KeepAspectRatio));
        place.moveCenter(box.center());
        painter.drawImage(place, image);
    }

private:
    Task<> show(Task<QImage> picture) {
        image = co_await picture;
        isMissing = image.isNull();
        updateGeometry();
        update();
    }
    QImage image;
    bool isMissing = false;
};

QWidget *makeSignature(Scope &scope, const ViewedSignature &signature) {
    const QString signer = signature.signer.trimmed().isEmpty() ? "Authorized Signatory" : signature.signer;
    const DateTime day = signature.signedAt.value_or(scope.read(clockProvider)->now());
    auto *block = new QWidget;
    auto *column = columnIn(block);
    column->addSpacing(48);
    column->addWidget(new Divider(Qt::Horizontal, withOpacity(grey, 0.5)));
    column->addSpacing(Space::l);
    auto *row = new QHBoxLayout;
    auto *left = new QVBoxLayout, *right = new QVBoxLayout;
    left->setSpacing(0);
    right->setSpacing(Space::s);
    left->addWidget(heading("DIGITALLY SIGNED BY:"));
    left->addSpacing(Space::m);
    left->addWidget(new SignaturePicture(scope.read(pdfServiceProvider)->readSignature(signature.picture)), 0,
                    Qt::AlignLeft);
    left->addSpacing(Space::s);
    left->addWidget(printed(signer, paperFont(13, true), Qt::black));
    right->addStretch(1);
    right->addWidget(heading("DATE:", Qt::AlignRight));
    right->addWidget(printed(DateFormat("MMM d, yyyy")(day), paperFont(12), Qt::black, Qt::AlignRight));
    row->addLayout(left, 2);
    row->addLayout(right, 1);
    column->addLayout(row);
    return block;
}

QWidget *makePage(Scope &scope, const ViewedDocument &document) {
    auto *page = new Card({.background = QColor(Qt::white), .radius = Radius::small});
    auto *column = columnIn(page);
    column->setContentsMargins(40, 40, 40, 40);
    column->addWidget(new DocumentText(readDocument(document.text)));
    if (document.signature) column->addWidget(makeSignature(scope, *document.signature));
    column->addStretch(1);
    limitDialog(page, &largestSize);
    return page;
}

Task<> download(QWidget *button, std::function<Task<bool>()> save) {
    const QPointer<QWidget> screen = button;
    if (co_await tellFailure(screen, save(), "Error downloading document: ") && screen)
        showSnackBar({.text = "Document downloaded successfully.", .background = successColor, .context = screen});
}

} // namespace

Task<> showDocumentViewerDialog(Scope &scope, QWidget *context, ViewedDocument document) {
    AppDialogOptions options{.badge = AppIcon::document, .title = document.title, .maxWidth = 800};
    if (document.download) {
        auto *button = new IconButton(AppIcon::download, "Download PDF",
                                      {.foreground = &AppTheme::hint, .minimumHeight = ButtonHeight::main});
        QObject::connect(button, &Button::clicked, button,
                         [button, save = document.download] { (void)button->busyWhile(download(button, save)); });
        options.headerActions << button;
    }
    (void)co_await CustomAppDialog::show<bool>(context, options, [&](auto) { return makePage(scope, document); });
}
