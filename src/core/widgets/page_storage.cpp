#include "core/widgets/page_storage.h"

#include <QWidget>

namespace {

constexpr auto storage = "pageStorage";

QWidget *pageOf(const QWidget *part) {
    auto *page = const_cast<QWidget *>(part);
    while (page->parentWidget() && !page->isWindow() && !page->property(storage).isValid()) page = page->parentWidget();
    return page;
}

} // namespace

void markAsPage(QWidget *page) { page->setProperty(storage, QVariantHash()); }

QVariant storedOnPage(const QWidget *part, const QString &key) {
    return pageOf(part)->property(storage).toHash().value(key);
}

void storeOnPage(const QWidget *part, const QString &key, const QVariant &value) {
    QWidget *page = pageOf(part);
    QVariantHash values = page->property(storage).toHash();
    values[key] = value;
    page->setProperty(storage, values);
}
