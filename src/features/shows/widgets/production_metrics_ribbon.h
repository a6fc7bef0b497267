#pragma once
// The key figures of a sheet, below its header.
#include "features/shared/widgets/workspace_metrics.h"

struct ProductionMetricItem {
    QString label, value, caption;
    AppIcon icon;
};

class ProductionMetricsRibbon : public WorkspaceMetrics {
public:
    using WorkspaceMetrics::WorkspaceMetrics;
    void setItems(const QList<ProductionMetricItem> &items) {
        QList<WorkspaceMetric> metrics;
        for (const auto &item : items) metrics.append({item.label, item.value, item.caption, item.icon});
        setMetrics(metrics);
    }
};
