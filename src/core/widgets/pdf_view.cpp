#include "core/widgets/pdf_view.h"

#include "core/theme/measures.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>
#include <QBuffer>
#include <QPdfDocument>
#include <QPdfView>

PdfView::PdfView(const QByteArray &pdf, QWidget *parent) : QWidget(parent) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    auto *content = new QBuffer(this);
    content->setData(pdf);
    content->open(QIODevice::ReadOnly);
    auto *document = new QPdfDocument(this);
    document->load(content);
    if (document->status() != QPdfDocument::Status::Ready || document->pageCount() == 0) {
        const bool isLocked = document->error() == QPdfDocument::Error::IncorrectPassword;
        column->addWidget(new TextLabel(isLocked ? "This PDF asks for a password. Download it to open it elsewhere."
                                                 : "This PDF can't be shown here. Download it to open it elsewhere.",
                                        {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
        return;
    }
    auto *pages = new QPdfView;
    pages->setFrameShape(QFrame::NoFrame);
    pages->setPageMode(QPdfView::PageMode::MultiPage);
    pages->setZoomMode(QPdfView::ZoomMode::FitToWidth);
    pages->setPageSpacing(Space::m);
    pages->setDocumentMargins({Space::m, Space::m, Space::m, Space::m});
    pages->setDocument(document);
    pages->setAccessibleName("Pages");
    column->addWidget(pages);
}
