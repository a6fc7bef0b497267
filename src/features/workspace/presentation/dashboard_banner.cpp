#include "features/workspace/presentation/dashboard_banner.h"

#include "core/theme/paint.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/scroll_row.h"
#include "core/widgets/text_label.h"
#include "features/workspace/presentation/dashboard_icons.h"

#include <QBoxLayout>

namespace {

constexpr int tile = 40, ruleHeight = 30, ruleDistance = 14, scrolledWidth = 150, roomForAll = 600;

struct Figure {
    const char *label;
    std::optional<int> DashboardFigures::*value;
    AppIcon icon;
    QRgb color;
};
constexpr Figure table[] = {
    {"Total Tours", &DashboardFigures::tours, DashboardIcon::tours, 0xFF34D399},
    {"Upcoming Tours", &DashboardFigures::upcoming, AppIcon::calendarRange, 0xFF38BDF8},
    {"Shows Planned", &DashboardFigures::shows, DashboardIcon::shows, 0xFFA78BFA},
    {"Saved Venues", &DashboardFigures::savedVenues, DashboardIcon::venues, 0xFFFBBF24},
};

QColor faintRule() {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.04) : withOpacity(Qt::black, 0.03);
}

QColor bannerColor() { return blend(AppColors::cardBackground(), withOpacity(AppTheme::current().primary, 0.14)); }

// From corner to corner. So few colours lie between the two that each would show as a band, were they not mixed.
QPixmap makeGround(QSize size, QColor from, QColor to) {
    constexpr int mix[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    const double way = std::pow(size.width(), 2) + std::pow(size.height(), 2);
    QImage ground(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        auto *line = reinterpret_cast<QRgb *>(ground.scanLine(y));
        for (int x = 0; x < size.width(); ++x) {
            const double place = (double(x) * size.width() + double(y) * size.height()) / way;
            const double up = (mix[y % 4][x % 4] + 0.5) / 16;
            const auto between = [&](int first, int last) { return int(first + (last - first) * place + up); };
            line[x] =
                qRgb(between(from.red(), to.red()), between(from.green(), to.green()), between(from.blue(), to.blue()));
        }
    }
    return QPixmap::fromImage(ground);
}

class FigureCard : public QWidget {
public:
    explicit FigureCard(const Figure &figure)
        : value(new TextLabel("–", {.role = TextRole::titleLarge, .weight = 700, .maxLines = 1})) {
        auto *box = new Card({.background = withOpacity(figure.color, 0.12), .border = {}, .radius = Radius::control});
        box->setFixedSize(scaled(tile), scaled(tile));
        (new QVBoxLayout(box))
            ->addWidget(new IconLabel(figure.icon, {.color = QColor(figure.color), .size = 20}), 0, Qt::AlignCenter);
        auto *texts = new QVBoxLayout;
        texts->addStretch();
        texts->addWidget(value);
        texts->addWidget(new TextLabel(figure.label, {.role = TextRole::bodySmall, .maxLines = 1}));
        texts->addStretch();
        auto *row = new QHBoxLayout(this);
        row->setSpacing(Space::s);
        row->addWidget(box);
        row->addLayout(texts, 1);
    }
    void setValue(std::optional<int> number) { value->setText(number ? QString::number(*number) : "–"); }

private:
    TextLabel *const value;
};

} // namespace

// Side by side where there is room for all, else it scrolls.
class FigureRow : public ScrollRow {
public:
    FigureRow() : ScrollRow(bannerColor) {
        for (const Figure &figure : table) {
            if (!cards.isEmpty()) addView(makeRule());
            cards << new FigureCard(figure);
            addView(cards.last(), 1);
        }
    }
    void show(const DashboardFigures &figures) {
        for (int i = 0; i < cards.size(); ++i) cards[i]->setValue(figures.*table[i].value);
    }

protected:
    void resizeEvent(QResizeEvent *event) override {
        for (FigureCard *card : std::as_const(cards))
            card->setMinimumWidth(width() >= roomForAll ? card->sizeHint().width() : scaled(scrolledWidth));
        ScrollRow::resizeEvent(event);
    }

private:
    static QWidget *makeRule() {
        auto *place = new QWidget;
        auto *row = new QHBoxLayout(place);
        row->setContentsMargins(ruleDistance, 0, ruleDistance, 0);
        auto *rule = new Divider(Qt::Vertical, faintRule);
        rule->setFixedHeight(ruleHeight);
        row->addWidget(rule);
        return place;
    }

    QList<FigureCard *> cards;
};

DashboardBanner::DashboardBanner(QWidget *parent)
    : Card({.shadows = AppStyles::shadowSubtle()}, parent),
      greeting(new TextLabel({}, {.role = TextRole::headlineSmall, .weight = 700})),
      figures(new FigureRow) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::l);
    column->addWidget(new Pill("COMMAND CENTER", {.dot = &AppTheme::primary, .letterSpacing = 0.8}), 0, Qt::AlignLeft);
    column->addSpacing(Space::m);
    column->addWidget(greeting);
    column->addSpacing(Space::xs);
    column->addWidget(new TextLabel("Select a tour below to open its live hub, or create a new run.",
                                    {.color = AppTheme::getSubtleColor}));
    column->addSpacing(Space::l);
    column->addWidget(new Divider(Qt::Horizontal, faintRule));
    column->addSpacing(Space::l);
    column->addWidget(figures);
}

void DashboardBanner::show(const QString &words, const DashboardFigures &numbers) {
    greeting->setText(words);
    figures->show(numbers);
}

void DashboardBanner::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QSize pixels = (QSizeF(size()) * devicePixelRatioF()).toSize();
    if (ground.size() != pixels || groundColor != bannerColor()) {
        groundColor = bannerColor();
        ground = makeGround(pixels, AppColors::cardBackground(), groundColor);
    }
    QBrush brush(ground);
    brush.setTransform(QTransform::fromScale(1 / devicePixelRatioF(), 1 / devicePixelRatioF()));
    painter.setBrush(brush);
    painter.setPen(AppColors::divider());
    painter.drawRoundedRect(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), look().radius, look().radius);
}
