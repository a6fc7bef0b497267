#pragma once
// The head of the dashboard: a greeting, and figures of all tours.
#include "core/widgets/card.h"
#include "features/workspace/domain/dashboard.h"

#include <QPixmap>

class TextLabel;

class DashboardBanner : public Card {
public:
    explicit DashboardBanner(QWidget *parent = nullptr);
    void show(const QString &greeting, const DashboardFigures &figures);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    TextLabel *const greeting;
    class FigureRow *const figures;
    QPixmap ground;
    QColor groundColor; // at its end
};
