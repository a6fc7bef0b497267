#include "features/tour_setup/presentation/wizard_frame.h"

#include "core/theme/measures.h"
#include "core/widgets/divider.h"
#include "core/widgets/page_width.h"

#include <QBoxLayout>
#include <QProgressBar>

void arrangeWizard(QWidget *wizard, const WizardFrame &parts) {
    auto *bar = new QHBoxLayout;
    bar->setContentsMargins(Space::m, Space::s, Space::m, Space::s);
    bar->setSpacing(Space::s);
    bar->addWidget(parts.leaving);
    bar->addWidget(parts.title, 1);
    bar->addWidget(parts.skipping);

    parts.progress->setTextVisible(false);
    parts.progress->setFixedHeight(4);

    auto *buttons = new QWidget;
    auto *row = new QHBoxLayout(buttons);
    row->addWidget(parts.back);
    row->addStretch(1);
    row->addWidget(parts.next);
    QLayout *wayOn = inPageWidth(buttons, parts.pageWidth);
    wayOn->setContentsMargins(Space::l, Space::m, Space::l, Space::m);

    auto *column = new QVBoxLayout(wizard);
    column->addLayout(bar);
    column->addWidget(parts.progress);
    column->addWidget(parts.pages, 1);
    column->addWidget(new Divider);
    column->addLayout(wayOn);
}
