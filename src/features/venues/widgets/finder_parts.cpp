#include "features/venues/widgets/finder_parts.h"

#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/tours/presentation/tour_controls.h"

#include <QBoxLayout>
#include <QRegularExpressionValidator>

namespace {

constexpr int chipRadius = 17;

QColor highlight() { return withOpacity(AppTheme::current().primary, 0.10); }

CardLook chipLook(bool isHighlighted) {
    if (!isHighlighted)
        return {.background = AppColors::elevatedCardBackground, .border = &AppTheme::divider, .radius = chipRadius};
    return {.background = highlight, .border = &AppTheme::primary, .radius = chipRadius};
}

TextLook chipText(bool isHighlighted) {
    return {.color = isHighlighted ? ThemeColor(&AppTheme::selectedTab) : ThemeColor(&AppTheme::text),
            .weight = 500,
            .maxLines = 1};
}

} // namespace

FinderCard::FinderCard(const QString &text, QWidget *atEnd)
    : Card({.radius = Radius::control}), title(new TextLabel(text, {.role = TextRole::titleSmall, .weight = 700})) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::m);
    auto *heading = new QHBoxLayout;
    heading->addWidget(title, 1);
    if (atEnd) heading->addWidget(atEnd);
    column->addLayout(heading);
}

void FinderCard::setTitle(const QString &text) { title->setText(text); }
void FinderCard::add(QWidget *widget) { layout()->addWidget(widget); }

FinderChip::FinderChip(const QString &text, const QString &toolTip)
    : Card(chipLook(false)), label(new TextLabel(text, chipText(false))), row(new QHBoxLayout(this)) {
    row->setContentsMargins(Space::m, 0, Space::m, 0);
    row->setSpacing(Space::s);
    row->addWidget(label);
    setMinimumHeight(2 * chipRadius);
    if (!toolTip.isEmpty()) setPlainToolTip(this, toolTip);
}

void FinderChip::setHighlighted(bool on) {
    setLook(chipLook(on));
    label->setLook(chipText(on));
}

void FinderChip::addBefore(QWidget *widget) { row->insertWidget(row->indexOf(label), widget); }
void FinderChip::addBehind(QWidget *widget) { row->addWidget(widget); }

void FinderChip::addRemoval(Scope &scope, const QString &tourId, const QString &name, std::function<void()> remove) {
    auto *button =
        new IconButton(AppIcon::close, name,
                       {.foreground = &AppTheme::hint, .padding = QSize(4, 4), .iconSize = 16, .minimumHeight = 24});
    QObject::connect(button, &Button::clicked, this, std::move(remove));
    addBehind(forEditors(scope, tourId, button));
}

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
    field->lineEdit()->setValidator(new QRegularExpressionValidator(QRegularExpression("\\d{0,6}"), field));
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
