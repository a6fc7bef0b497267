#include "features/venues/widgets/finder_parts.h"

#include "core/theme/paint.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/whole_number.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/tours/presentation/tour_controls.h"

#include <QBoxLayout>

FinderCard::FinderCard(const QString &title, QWidget *atEnd) : Card({.radius = Radius::control}) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::m);
    auto *heading = new QHBoxLayout;
    heading->addWidget(new TextLabel(title, {.role = TextRole::titleSmall, .weight = 700}), 1);
    if (atEnd) heading->addWidget(atEnd);
    column->addLayout(heading);
}

void FinderCard::add(QWidget *widget) { layout()->addWidget(widget); }

ArtistPicture::ArtistPicture(Scope &scope, const QString &address, int side) : picture(scope, this) {
    setFixedSize(side, side);
    picture.setAddress(address);
}

void ArtistPicture::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (picture.isThere()) return picture.paint(painter, rect(), width() / 2.0);
    const double inset = width() * 0.2;
    paintBox(painter, rect(), {.fill = withOpacity(AppTheme::current().primary, 0.15), .radius = width() / 2.0});
    paintIcon(painter, AppIcon::artist, QRectF(rect()).adjusted(inset, inset, -inset, -inset),
              AppTheme::current().selectedTab);
}

LimitField::LimitField(Scope &scope, const QString &tourId, const LimitSpec &spec)
    : usual(spec.usual),
      tile(new AppControlTile(spec.label, false, spec.toolTip)),
      field(new TextField({.label = spec.numberLabel, .hint = spec.numberHint, .text = QString::number(spec.usual)})) {
    keepToWholeNumber(field->lineEdit(), 6);
    QWidget *number = guarded(scope, tourId, field);
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::xs);
    column->addWidget(guarded(scope, tourId, tile));
    column->addWidget(number);
    number->hide();
    connect(tile, &AppControlTile::changed, number, &QWidget::setVisible);
    connect(field, &TextField::editingFinished, this, [this] { field->setText(QString::number(this->number())); });
}

bool LimitField::isOn() const { return tile->value(); }

int LimitField::number() const {
    const QString typed = field->text();
    return typed.isEmpty() ? usual : typed.toInt();
}
