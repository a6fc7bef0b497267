#include "features/workspace/presentation/offline_banner.h"

#include "core/providers/connectivity_notifier.h"
#include "core/theme/measures.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>
#include <QPainter>

OfflineBanner::OfflineBanner(Scope &scope, QWidget *parent) : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(Space::l, Space::s, Space::l, Space::s);
    row->setSpacing(Space::s);
    row->addStretch();
    row->addWidget(new IconLabel(AppIcon::offline, {.color = QColor(Qt::white), .size = 20}));
    row->addWidget(new TextLabel("You're disconnected from the internet", {.color = QColor(Qt::white), .weight = 700}));
    row->addStretch();
    hide();
    scope.watch(connectivityProvider, this, [this](ConnectionStatus status) { // while it is checked nothing changes
        if (status != ConnectionStatus::Checking) setVisible(status == ConnectionStatus::Disconnected);
    });
}

void OfflineBanner::paintEvent(QPaintEvent *) { QPainter(this).fillRect(rect(), AppTheme::current().error); }
