#include "core/widgets/typeset_view.h"

#include <QPainter>

TypesetView::TypesetView(TypesetDocument shown, QWidget *parent)
    : PagesView(QList<QSizeF>(shown.pages.size(), shown.pageSize), parent), document(std::move(shown)) {
    setAccessibleDescription(document.text());
}

void TypesetView::paintPage(QPainter &painter, int page, const QRect &box) {
    const double scale = box.width() / document.pageSize.width();
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.translate(box.topLeft());
    painter.scale(scale, scale);
    document.paint(painter, page);
}

#include "moc_typeset_view.cpp"
