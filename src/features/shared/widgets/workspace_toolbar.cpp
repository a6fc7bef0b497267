#include "features/shared/widgets/workspace_toolbar.h"

#include "core/theme/measures.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/wrap_layout.h"

#include <QBoxLayout>
#include <QEvent>

WorkspaceToolbar::WorkspaceToolbar(QWidget *navigation, const QList<QWidget *> &actions, QWidget *parent)
    : QWidget(parent), layout(new QBoxLayout(QBoxLayout::LeftToRight, this)), actions(actions) {
    layout->addWidget(navigation);
    if (!actions.isEmpty()) {
        actionRow = new QWidget;
        auto *wrap = new WrapLayout(actionRow, {Space::s, Space::s}, Qt::AlignRight);
        for (QWidget *action : actions) {
            wrap->addWidget(action);
            action->installEventFilter(this);
        }
        layout->addWidget(actionRow, 1);
    }
    followWidth(this, [this](bool wide) { setCompact(!wide); });
}

void WorkspaceToolbar::setCompact(bool on) {
    layout->setDirection(on ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight);
    layout->setSpacing(on ? Space::m : Space::l);
    layout->setAlignment(layout->itemAt(0)->widget(), on ? Qt::Alignment() : Qt::AlignLeft | Qt::AlignVCenter);
    if (actionRow) {
        layout->setAlignment(actionRow, on ? Qt::Alignment() : Qt::AlignVCenter);
        layout->setStretchFactor(actionRow, on ? 0 : 1); // in a column it would take the height of the page
    }
    updateGeometry();
}

bool WorkspaceToolbar::eventFilter(QObject *action, QEvent *event) {
    if (event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent)
        actionRow->setVisible(!std::ranges::all_of(actions, &QWidget::isHidden));
    return QWidget::eventFilter(action, event);
}

#include "moc_workspace_toolbar.cpp"
