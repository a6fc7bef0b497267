#include "features/tours/presentation/custom_sidebar.h"

#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "features/tours/providers/navigation_providers.h"
#include "features/tours/providers/tour_list_notifier.h"

#include <QBoxLayout>
#include <QEvent>
#include <QPainter>

CustomSidebar::CustomSidebar(Scope &scope, std::function<void()> toggle, QWidget *parent)
    : QWidget(parent), scope(scope), content(new QWidget(this)) {
    fold.setEasingCurve(QEasingCurve::OutCubic);
    connect(&fold, &QVariantAnimation::valueChanged, this, [this] { setFixedWidth(sizeHint().width()); });
    scope.watch(sidebarWidthProvider, this, [this](double) { fit(); });

    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    column->setSpacing(Space::s);
    auto *toggler = new IconButton(AppIcon::menuOpen, "Show or hide the tours");
    connect(toggler, &Button::clicked, this, toggle);
    column->addWidget(toggler, 0, Qt::AlignRight);
    auto *tours = new QVBoxLayout;
    column->addLayout(tours);
    column->addStretch();
    scope.watch(tourListProvider, this, [this, tours](const AsyncValue<TourRefs> &list) {
        while (QLayoutItem *item = tours->takeAt(0)) {
            delete item->widget();
            delete item;
        }
        for (const auto &tour : list.value()) {
            auto *entry = new Button(tour->name, {.kind = ButtonKind::text, .alignment = Qt::AlignLeft});
            connect(entry, &Button::clicked, this, [this, id = tour->id] { openTour(this->scope, id); });
            tours->addWidget(entry);
        }
    });
}

void CustomSidebar::setForm(Form wanted) {
    form = wanted;
    fit();
}

double CustomSidebar::wantedWidth() const {
    switch (form) {
    case Form::Collapsed:
        return 70;
    case Form::Drawer:
        return std::min(304.0, 0.85 * window()->width());
    case Form::Extended:
        return scope.read(sidebarWidthProvider);
    }
    Q_UNREACHABLE();
}

void CustomSidebar::fit() {
    const double now = fold.currentValue().toDouble(), wanted = wantedWidth();
    const bool moves = isVisible() && !scope.read(isSidebarDraggingProvider);
    fold.stop();
    fold.setStartValue(moves ? now : wanted);
    fold.setEndValue(wanted);
    fold.setDuration(moves ? motion(250) : 0);
    fold.start();
    content->setGeometry(0, 0, int(wanted), height());
}

bool CustomSidebar::event(QEvent *event) {
    if (event->type() == QEvent::Resize) content->resize(int(wantedWidth()), height());
    return QWidget::event(event);
}

void CustomSidebar::paintEvent(QPaintEvent *) { QPainter(this).fillRect(rect(), AppTheme::current().surface); }
