#include "features/shared/widgets/app_info_box.h"

#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

QColor tint() { return withOpacity(AppTheme::current().primary, 0.10); }
QColor edge() { return withOpacity(AppTheme::current().primary, 0.30); }
AppIcon iconOf(AppInfoBoxVariant variant) {
    return variant == AppInfoBoxVariant::success ? AppIcon::checkCircleOutline : AppIcon::info;
}

QColor ink() { return AppTheme::current().isDark() ? QColor(Qt::white) : QColor(0xFF424242); }

} // namespace

AppInfoBox::AppInfoBox(const QString &message, AppInfoBoxVariant variant, QWidget *parent)
    : Card({.background = tint, .border = edge, .radius = Radius::medium}, parent),
      icon(new IconLabel(iconOf(variant), {.color = &AppTheme::primary, .size = 18})),
      text(new TextLabel(message, {.color = ink, .alignment = Qt::AlignTop})),
      column(new QVBoxLayout) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    row->setSpacing(Space::m);
    row->addWidget(icon, 0, Qt::AlignTop);
    row->addLayout(column, 1);
    column->addWidget(text);
}

void AppInfoBox::addBelow(QWidget *widget) {
    column->addSpacing(Space::xs);
    column->addWidget(widget, 0, Qt::AlignLeft);
}

void AppInfoBox::setMessage(const QString &message, AppInfoBoxVariant variant) {
    text->setText(message);
    icon->setIcon(iconOf(variant));
}

#include "moc_app_info_box.cpp"
