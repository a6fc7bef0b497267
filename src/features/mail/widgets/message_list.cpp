#include "features/mail/widgets/message_list.h"

#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/widgets/lazy_rows.h"

#include <QBoxLayout>
#include <QResizeEvent>
#include <QScrollBar>
#include <QVariantAnimation>

MessageList::MessageList(MessageActions actions)
    : ScrollView(new QWidget),
      rows(new LazyRows([this, actions](int place) { return new MessageRow(shown->messages[place], actions); },
                        [this](int place) { return usualHeights[place]; }, 0)) {
    auto *column = new QVBoxLayout(widget());
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(rows);
    column->addStretch();
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this,
            [this](int value) { isAtEnd = value == verticalScrollBar()->maximum(); });
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, [this](int, int last) {
        if (isAtEnd) verticalScrollBar()->setValue(last);
    });
}

void MessageList::show(const Shared<EmailThread> &thread) {
    if (thread == shown) return;
    shown = thread;
    QList<qint64> places;
    usualHeights.clear();
    for (const VenueMessage &message : thread->messages) {
        if (!keys.contains(message.id)) keys.insert(message.id, keys.size());
        places << keys[message.id];
        usualHeights << MessageRow::usualHeight(message);
    }
    rows->setKeys(places);
}

// While his answer below becomes longer, the user goes on seeing what stands beside it.
void MessageList::resizeEvent(QResizeEvent *event) {
    const int seen = verticalScrollBar()->value() + event->oldSize().height();
    ScrollView::resizeEvent(event);
    if (isOpen && event->size().width() == event->oldSize().width())
        verticalScrollBar()->setValue(seen - event->size().height());
}

void MessageList::slideToEnd() {
    auto *slide = new QVariantAnimation(this);
    slide->setDuration(motion(300));
    slide->setEasingCurve(QEasingCurve::OutCubic);
    slide->setStartValue(0.0);
    slide->setEndValue(1.0);
    connect(slide, &QVariantAnimation::valueChanged, this,
            [bar = verticalScrollBar(), start = verticalScrollBar()->value()](const QVariant &part) {
                bar->setValue(start + int((bar->maximum() - start) * part.toDouble())); // it may become longer
            });
    connect(slide, &QVariantAnimation::finished, this, [this] {
        isAtEnd = true;
        verticalScrollBar()->setValue(verticalScrollBar()->maximum());
    });
    slide->start(QAbstractAnimation::DeleteWhenStopped);
}
