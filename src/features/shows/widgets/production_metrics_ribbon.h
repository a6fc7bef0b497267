#pragma once
// The key figures of a sheet, below its header.
#include "features/shared/widgets/workspace_metrics.h"

using ProductionMetricItem = WorkspaceMetric;
using ProductionMetricsRibbon = WorkspaceMetrics;
