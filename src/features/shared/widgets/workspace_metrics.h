#pragma once
#include "core/theme/icons.h"

#include <QWidget>

struct WorkspaceMetric {
    QString label;
    QString value;
    QString caption;
    AppIcon icon;
    bool operator==(const WorkspaceMetric &) const = default;
};

// Figures of a workspace page, side by side.
class WorkspaceMetrics : public QWidget {
    Q_OBJECT
public:
    explicit WorkspaceMetrics(const QList<WorkspaceMetric> &metrics = {}, QWidget *parent = nullptr);
    void setMetrics(const QList<WorkspaceMetric> &metrics);

private:
    QList<class MetricTile *> tiles;
};
