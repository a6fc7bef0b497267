#include "core/widgets/pdf_view.h"

#include "core/theme/motion.h"
#include "core/theme/paint.h"

namespace {

constexpr double mostPixels = 16'000'000; // of a page
constexpr int spinnerSide = 32;

} // namespace

PdfView::PdfView(PdfPages pages, QWidget *parent) : PagesView(pages.sizes, parent), pdf(std::move(pages)) {
    patience.setSingleShot(true);
    patience.setInterval(300);
    connect(&patience, &QTimer::timeout, viewport(), qOverload<>(&QWidget::update));
}

// What waits for the drawing program ends with this view; the program has to be told.
PdfView::~PdfView() { work.request_stop(); }

QSize PdfView::pixelsOf(int page) const {
    const QSizeF size = QSizeF(boxOf(page).size()) * devicePixelRatioF();
    const double excess = std::max(1.0, size.width() * size.height() / mostPixels);
    return (size / std::sqrt(excess)).toSize().expandedTo({1, 1});
}

bool PdfView::isNear(int page) const {
    const auto [first, last] = pagesInSight();
    return page >= first - 1 && page <= last + 1;
}

// Those in sight, then the one that comes next.
std::optional<int> PdfView::nextPage() const {
    const auto [first, last] = pagesInSight();
    for (int page = first; page <= std::min(last + 1, int(pdf.sizes.size()) - 1); ++page) {
        const auto known = drawn.constFind(page);
        if (known == drawn.cend() || (!known->picture.isNull() && known->pixels != pixelsOf(page))) return page;
    }
    return std::nullopt;
}

Task<> PdfView::drawPages() {
    if (inWork) co_return;
    while ((inWork = nextPage())) {
        work = std::stop_source();
        patience.start();
        const int page = *inWork;
        const QSize pixels = pixelsOf(page);
        const QImage picture = co_await drawPage(pdf, page, pixels, work.get_token());
        if (work.stop_requested()) continue;
        drawn[page] = {pixels, picture};
        drawn.removeIf([this](const auto &each) { return !each.value().picture.isNull() && !isNear(each.key()); });
        viewport()->update();
    }
    patience.stop();
}

void PdfView::paintEvent(QPaintEvent *event) {
    PagesView::paintEvent(event);
    if (inWork && !isNear(*inWork)) work.request_stop();
    if (!inWork && nextPage()) QMetaObject::invokeMethod(this, [this] { (void)drawPages(); }, Qt::QueuedConnection);
}

void PdfView::paintPage(QPainter &painter, int page, const QRect &box) {
    const auto known = drawn.constFind(page);
    if (known == drawn.cend()) {
        if (page != inWork || patience.isActive()) return;
        QRectF place(0, 0, spinnerSide, spinnerSide);
        place.moveCenter((box & viewport()->rect()).center());
        paintSpinner(painter, place, AppTheme::light().primary, turningPhase(viewport()));
    } else if (known->picture.isNull()) {
        TextStyle style = AppTheme::light().textStyle(TextRole::bodyMedium); // paper is white in the dark, too
        style.color = AppTheme::light().hint;
        paintText(painter, box, "This page can't be shown here.", style);
    } else {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(box, known->picture);
    }
}

#include "moc_pdf_view.cpp"
