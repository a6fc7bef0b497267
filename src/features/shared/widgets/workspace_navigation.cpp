#include "features/shared/widgets/workspace_navigation.h"

#include "core/theme/app_colors.h"
#include "core/theme/app_style.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/state_look.h"
#include "core/widgets/follow_width.h"

#include <QAbstractButton>
#include <QBoxLayout>

namespace {

QColor faint(double onDark, double onLight) {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, onDark) : withOpacity(Qt::black, onLight);
}

double widthOf(const QString &text, const TextStyle &style) {
    return std::ceil(QFontMetricsF(style.font()).horizontalAdvance(text));
}

} // namespace

class DestinationButton : public QAbstractButton {
public:
    explicit DestinationButton(int index) {
        setObjectName("workspace-destination-" + QString::number(index));
        setCheckable(true);
        setAutoExclusive(true); // the arrow keys go from one to the next
        setProperty(cornerRadiusProperty, Radius::medium);
        setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    }

    void show(const WorkspaceDestination &wanted) {
        destination = wanted;
        setText(wanted.label);
        setAccessibleName(wanted.count ? QString("%1, %2").arg(wanted.label).arg(*wanted.count) : wanted.label);
        updateGeometry();
        update();
    }

    QSize sizeHint() const override {
        return {std::max(48, int(contentWidth(true)) + 2 * Space::m), std::max(42, scaled(20) + 22)};
    }
    QSize minimumSizeHint() const override { return {48, sizeHint().height()}; }

    double contentWidth(bool withIcon) const {
        const double bold = widthOf(text(), {.size = 14, .weight = 700}); // keeps its place when another one is chosen
        return (withIcon ? scaled(16) + Space::s : 0) + bold + (destination.count ? 6 + pillWidth() : 0);
    }
    double room() const { return width() - 2.0 * Space::s; }
    void fit(bool icon, double size) {
        showsIcon = icon;
        scale = size;
        update();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        const AppTheme &theme = AppTheme::current();
        QPainter painter(this);
        if (isChecked())
            paintBox(painter, rect(),
                     {.fill = AppColors::elevatedCardBackground(), .border = theme.divider, .radius = Radius::medium});

        painter.translate(QRectF(rect()).center());
        painter.scale(scale, scale);
        const double side = scaled(16);
        double x = -contentWidth(showsIcon) / 2;
        const TextStyle label = labelStyle();
        const auto paintPart = [&](double width, auto paint) {
            paint(QRectF(x, -height() / 2.0, width, height()));
            x += width;
        };
        if (showsIcon) {
            paintPart(side, [&](const QRectF &box) {
                paintIcon(painter, destination.icon, {box.left(), -side / 2, side, side}, label.color);
            });
            x += Space::s;
        }
        paintPart(widthOf(text(), label),
                  [&](const QRectF &box) { paintText(painter, box.adjusted(0, 0, 1, 0), text(), label); });
        if (!destination.count) return;
        x += 6;
        paintPart(pillWidth(), [&](const QRectF &box) {
            const QRectF pill(box.left(), -pillHeight() / 2, box.width(), pillHeight());
            paintBox(painter, pill,
                     {.fill = isChecked() ? withOpacity(theme.onSurface, 0.10) : faint(0.05, 0.05), .radius = 12});
            paintText(painter, pill, countText(), countStyle());
        });
    }

private:
    TextStyle labelStyle() const {
        const QColor color = isChecked() || underMouse() ? AppTheme::current().onSurface : subtleInk();
        return {.size = 14, .weight = isChecked() ? 700 : 500, .color = color};
    }
    TextStyle countStyle() const { return {.size = 12, .weight = 600, .color = labelStyle().color}; }
    QString countText() const { return QString::number(*destination.count); }
    double pillWidth() const { return widthOf(countText(), countStyle()) + 12; }
    double pillHeight() const { return scaled(16) + 4; }
    WorkspaceDestination destination;
    bool showsIcon = true;
    double scale = 1;
};

WorkspaceNavigation::WorkspaceNavigation(const QList<WorkspaceDestination> &destinations, int selected, QWidget *parent)
    : QWidget(parent), row(new QHBoxLayout(this)), current(selected) {
    row->setContentsMargins(5, 5, 5, 5);
    row->setSpacing(Space::s);
    setDestinations(destinations);
    followWidth(this, [this](bool wide) { setCompact(!wide); });
}

void WorkspaceNavigation::setDestinations(const QList<WorkspaceDestination> &destinations) {
    while (buttons.size() > destinations.size()) delete buttons.takeLast();
    while (buttons.size() < destinations.size()) {
        const int index = int(buttons.size());
        auto *button = new DestinationButton(index);
        buttons << button;
        row->addWidget(button);
        button->setSizePolicy(compact ? QSizePolicy::Ignored : QSizePolicy::Preferred, QSizePolicy::Fixed);
        connect(button, &QAbstractButton::clicked, this, [this, index] {
            current = index;
            Q_EMIT this->selected(index);
        });
    }
    for (int i = 0; i < destinations.size(); ++i) buttons[i]->show(destinations[i]);
    setSelected(current);
}

void WorkspaceNavigation::setSelected(int index) {
    current = index;
    if (index < 0 || index >= buttons.size()) return;
    buttons[index]->setChecked(true);
    for (auto *button : buttons) button->setFocusPolicy(button->isChecked() ? Qt::StrongFocus : Qt::ClickFocus);
}

void WorkspaceNavigation::setCompact(bool on) {
    compact = on;
    setSizePolicy(on ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
    for (auto *button : buttons)
        button->setSizePolicy(on ? QSizePolicy::Ignored : QSizePolicy::Preferred, QSizePolicy::Fixed);
}

// Without room for everything the icons go first; then all texts get smaller together, rather than being cut.
void WorkspaceNavigation::fitButtons() {
    const auto scaleWith = [this](bool icons) {
        double scale = 1;
        for (const auto *button : buttons) scale = std::min(scale, button->room() / button->contentWidth(icons));
        return scale;
    };
    const bool icons = scaleWith(true) >= 1;
    for (auto *button : buttons) button->fit(icons, scaleWith(icons));
}

bool WorkspaceNavigation::event(QEvent *event) {
    const bool handled = QWidget::event(event);
    if (event->type() == QEvent::Resize || event->type() == QEvent::LayoutRequest) fitButtons();
    return handled;
}

void WorkspaceNavigation::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QColor fill = AppTheme::current().isDark() ? 0xFF141720 : 0xFFE9EEF4;
    paintBox(painter, rect(), {.fill = fill, .border = faint(0.06, 0.05), .radius = Radius::control});
}

#include "moc_workspace_navigation.cpp"
