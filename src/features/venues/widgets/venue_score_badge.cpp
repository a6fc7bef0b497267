#include "features/venues/widgets/venue_score_badge.h"

#include "core/theme/kept_pictures.h"
#include "core/widgets/shown_window.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/interactive_hover_builder.h"

#include <QBoxLayout>
#include <QEvent>

namespace {

constexpr double designedSide = 44, borderWidth = 1.5;
constexpr int explanationWidth = 380, roomForShadow = 32;

constexpr auto meaning =
    "Powered by the world's most advanced venue scoring system, Velquarin evaluates venues from 0–100 based on:\n"
    "\n"
    "• Activity & recent bookings\n"
    "• Performance trends & history\n"
    "• Audience demand & artist fit\n"
    "• Operational reputation\n"
    "\n"
    "Higher scores indicate better fit and stronger booking potential.";

double byBrightness(double light, double dark) { return AppTheme::current().isDark() ? dark : light; }

void paintDisc(QPainter &painter, const QRectF &circle, const ScoreBand &band, bool isHovered) {
    const QColor lighter = band.lighter, deeper = band.deeper;
    QLinearGradient tint(circle.topLeft(), circle.bottomRight());
    tint.setColorAt(0, withOpacity(lighter, byBrightness(0.08, 0.2)));
    tint.setColorAt(1, withOpacity(deeper, byBrightness(0.02, 0.08)));
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (const QBrush &fill :
         {QBrush(AppTheme::current().isDark() ? QColor(0x1E, 0x1E, 0x2A) : Qt::white), QBrush(tint)}) {
        painter.setBrush(fill);
        painter.drawEllipse(circle);
    }
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(withOpacity(lighter, isHovered ? 0.8 : 0.4), borderWidth));
    painter.drawEllipse(circle.adjusted(borderWidth / 2, borderWidth / 2, -borderWidth / 2, -borderWidth / 2));
}

} // namespace

InlineVenueScoreBadge::InlineVenueScoreBadge(double score, QWidget *parent) : Card({}, parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setCursor(Qt::PointingHandCursor);
    setAccessibleDescription(meaning);
    const auto react = [this](bool hovered, bool) {
        isHovered = hovered;
        castGlow();
    };
    new InteractiveHoverBuilder(
        this, react,
        {.lift = 0, .hoveredScale = 1.08, .pressedScale = 1.08, .duration = 200, .easing = QEasingCurve::OutBack});
    setScore(score);
}

InlineVenueScoreBadge::~InlineVenueScoreBadge() { delete explanation; }

void InlineVenueScoreBadge::setScore(double now) {
    score = std::clamp(now, 0.0, 100.0);
    setAccessibleName(QString("Venue score: %1 of 100").arg(std::lround(score)));
    castGlow();
}

void InlineVenueScoreBadge::castGlow() {
    const QColor glow = bandOf(score).lighter;
    const BoxShadow shadow{withOpacity(glow, isHovered ? 0.35 : 0.15), {0, 2}, isHovered ? 14.0 : 6.0};
    setLook({.radius = height() / 2, .shadows = {shadow}});
}

void InlineVenueScoreBadge::resizeEvent(QResizeEvent *event) {
    Card::resizeEvent(event);
    castGlow();
}

bool InlineVenueScoreBadge::event(QEvent *event) {
    switch (event->type()) {
    case QEvent::ToolTip:
        if (!explanation) explanation = makeExplanation();
        return true;
    case QEvent::Leave:
    case QEvent::Hide:
    case QEvent::Wheel:
    case QEvent::MouseButtonPress:
        delete explanation;
        break;
    default:
        break;
    }
    return Card::event(event);
}

void InlineVenueScoreBadge::paintEvent(QPaintEvent *) {
    const ScoreBand band = bandOf(score);
    QPainter painter(this);
    const QString look = QString("score %1 %2 %3").arg(QColor(band.lighter).rgba()).arg(isHovered);
    paintKept(painter, rect(), look.arg(AppTheme::current().isDark()),
              [&](QPainter &first, const QRectF &circle) { paintDisc(first, circle, band, isHovered); });
    paintNumber(painter);
}

void InlineVenueScoreBadge::paintNumber(QPainter &painter) const {
    const ScoreBand band = bandOf(score);
    const double unit = height() / designedSide;
    const QRectF number(0, 9.5 * unit, width(), 16 * unit), label(0, number.bottom() + unit, width(), 8 * unit);
    QLinearGradient ink(number.topLeft(), number.bottomLeft());
    ink.setColorAt(0, band.lighter);
    ink.setColorAt(1, band.deeper);
    painter.setFont(TextStyle{.size = 16, .weight = 800, .letterSpacing = -0.5}.font());
    painter.setPen(QPen(ink, 1));
    painter.drawText(number, Qt::AlignCenter | Qt::TextDontClip, QString::number(std::lround(score)));
    painter.setFont(TextStyle{.size = 8, .weight = 700, .letterSpacing = 0.5}.font());
    painter.setPen(withOpacity(band.lighter, byBrightness(0.9, 0.75)));
    painter.drawText(label, Qt::AlignCenter | Qt::TextDontClip, "PTS");
}

QWidget *InlineVenueScoreBadge::makeExplanation() const {
    const QColor lighter = bandOf(score).lighter;
    QWidget *layer = layerOf(this);
    auto *tip = new QWidget(layer);
    tip->setAttribute(Qt::WA_TransparentForMouseEvents);
    auto *box =
        new Card({.background = &AppTheme::surface,
                  .border = withOpacity(lighter, byBrightness(0.6, 0.35)),
                  .radius = Radius::large,
                  .shadows = {{withOpacity(Qt::black, 0.15), {0, 8}, 20}, {withOpacity(lighter, 0.1), {0, 4}, 10}}});
    auto *around = new QVBoxLayout(tip);
    around->setContentsMargins(roomForShadow, roomForShadow, roomForShadow, roomForShadow);
    around->addWidget(box);
    auto *column = new QVBoxLayout(box);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::l);
    column->addWidget(
        new TextLabel("Velquarin Venue Score", {.color = lighter, .weight = 700, .size = 14, .lineHeight = 1.5}));
    column->addWidget(new TextLabel(
        meaning, {.color = withOpacity(AppTheme::current().onSurface, 0.85), .size = 12, .lineHeight = 1.5}));

    // Above the badge, where there is room.
    const int width = std::min(scaled(explanationWidth), layer->width() - 2 * Space::l) + 2 * roomForShadow;
    const int height = around->totalHeightForWidth(width);
    const QRect badge(mapTo(layer, QPoint()), size());
    const int left = std::clamp(badge.center().x() - width / 2, Space::l - roomForShadow,
                                std::max(Space::l, layer->width() - width + roomForShadow - Space::l));
    const int above = badge.top() - Space::s - height + roomForShadow;
    const bool fitsAbove = above + roomForShadow >= 0;
    tip->setGeometry(left, fitsAbove ? above : badge.bottom() + Space::s - roomForShadow, width, height);
    tip->show();
    tip->raise();
    return tip;
}
