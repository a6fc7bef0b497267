#include "features/shared/widgets/workspace_metrics.h"

#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tile_layout.h"

#include <QBoxLayout>

class MetricTile : public Card {
public:
    MetricTile()
        : Card({.background = &AppTheme::card, .border = &AppTheme::divider, .radius = Radius::control}),
          label(new TextLabel({}, {.role = TextRole::bodySmall})),
          value(new TextLabel({}, {.role = TextRole::titleLarge})),
          caption(new TextLabel({}, {.role = TextRole::bodySmall})),
          icon(new IconLabel(AppIcon::info, {.color = AppColors::subtleText, .size = 16})) {
        auto *column = new QVBoxLayout(this);
        column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
        auto *head = new QHBoxLayout;
        head->setSpacing(Space::s);
        head->addWidget(label, 1);
        head->addWidget(icon);
        column->addLayout(head);
        column->addSpacing(Space::s);
        column->addWidget(value);
        column->addSpacing(Space::xs);
        column->addWidget(caption);
        column->addStretch();
    }
    void show(const WorkspaceMetric &metric) {
        label->setText(metric.label);
        value->setText(metric.value);
        caption->setText(metric.caption);
        icon->setIcon(metric.icon);
    }

private:
    TextLabel *label, *value, *caption;
    IconLabel *icon;
};

WorkspaceMetrics::WorkspaceMetrics(const QList<WorkspaceMetric> &metrics, QWidget *parent) : QWidget(parent) {
    new TileLayout(this);
    setMetrics(metrics);
}

void WorkspaceMetrics::setMetrics(const QList<WorkspaceMetric> &metrics) {
    while (tiles.size() > metrics.size()) delete tiles.takeLast();
    while (tiles.size() < metrics.size()) layout()->addWidget(tiles.emplaceBack(new MetricTile));
    for (int i = 0; i < metrics.size(); ++i) tiles[i]->show(metrics[i]);
}

#include "moc_workspace_metrics.cpp"
