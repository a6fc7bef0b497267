#include "features/promotion/widgets/releases_view.h"

#include "core/widgets/column.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/when_shown.h"
#include "features/promotion/providers/release_draft.h"
#include "features/promotion/providers/release_writing.h"
#include "features/promotion/widgets/release_card.h"
#include "features/promotion/widgets/release_creator.h"
#include "features/shared/widgets/empty_state.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/work/widgets/work_strip.h"

namespace {

constexpr int usualCard = 62;

} // namespace

ReleasesView::ReleasesView(Scope &scope, const QString &tour, std::function<void(bool)> onCreator)
    : scope(scope),
      tourId(tour),
      onCreator(std::move(onCreator)),
      absence(new EmptyState),
      rows(new LazyRows([this](int place) { return new ReleaseCard(this->scope, tourId, *releases[place]); },
                        [](int) { return scaled(usualCard); }, Space::m)) {
    auto *column = columnIn(this, Space::l);
    column->addWidget(new WorkStrip(scope, releaseWorkProvider(tourId), {.stop = "Stop Writing"}));
    column->addWidget(absence);
    column->addWidget(rows);
    absence->hide();
    const auto follow = whenShown(this, [this] {
        if (const auto tour = this->scope.read(tourProvider(tourId)).value()) showReleases(*tour);
    });
    scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { arrange(); });
    scope.watch(releaseDraftProvider(tourId), this, [this](const ReleaseDraft &draft) {
        if (draft.isOpen != isCreatorOpen) showCreator(draft.isOpen); // it may have been open before another tour was
    });
}

void ReleasesView::openCreator() { showCreator(true); }

void ReleasesView::showCreator(bool isOpen) {
    isCreatorOpen = isOpen;
    scope.notifier(releaseDraftProvider(tourId)).edit([isOpen](ReleaseDraft &draft) { draft.isOpen = isOpen; });
    if (isOpen && !creator) {
        creator = new ReleaseCreator(scope, tourId, [this] { showCreator(false); });
        static_cast<QVBoxLayout *>(layout())->insertWidget(0, creator);
        continueTabOrder(tabStopBefore(this), creator);
    }
    if (creator) creator->setVisible(isOpen);
    arrange();
    onCreator(isOpen);
}

void ReleasesView::showReleases(const Tour &tour) {
    releases.clear();
    QList<qint64> keys;
    for (const auto &release : tour.savedPressReleases) {
        const qint64 number = numbers.value(keyOf(*release), numbers.size());
        numbers.insert(keyOf(*release), number);
        if (keys.contains(number)) continue; // the same one twice
        keys << number;
        releases << release;
    }
    rows->setKeys(keys);
    arrange();
}

void ReleasesView::arrange() {
    const bool isEmpty = releases.isEmpty() && !isCreatorOpen;
    rows->setVisible(!releases.isEmpty());
    absence->setVisible(isEmpty);
    if (isEmpty)
        absence->tell(AppIcon::press, "No Press Releases Yet",
                      "Generate your first tour or show press release with our AI-assisted tool.",
                      scope.read(tourRightsProvider(tourId)).isReadOnly ? QString() : "Create Press Release",
                      [this] { openCreator(); });
}

void ReleasesView::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    absence->fillPage();
}
