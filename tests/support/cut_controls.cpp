#include "support/cut_controls.h"

#include <QAbstractButton>
#include <QLabel>

namespace {

bool isCut(const QWidget &control) {
    const QSize least = control.minimumSizeHint();
    const int height = control.hasHeightForWidth() ? control.heightForWidth(control.width()) : least.height();
    return control.width() < least.width() || control.height() < height;
}

} // namespace

QStringList cutControls(const QWidget &page) {
    QStringList cut;
    for (const auto *label : page.findChildren<QLabel *>())
        if (label->isVisible() && isCut(*label)) cut << label->text();
    for (const auto *button : page.findChildren<QAbstractButton *>())
        if (button->isVisible() && isCut(*button))
            cut << (button->text().isEmpty() ? button->accessibleName() : button->text());
    return cut;
}
