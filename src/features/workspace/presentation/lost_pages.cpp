#include "features/workspace/presentation/lost_pages.h"

#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/deleted_tours.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_notices.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"

#include <QBoxLayout>
#include <QClipboard>
#include <QGuiApplication>
#include <QTimer>

namespace {

void closeDialogs(Scope &scope, const QWidget *pages, CustomAppDialog::Pages wholePages) {
    if (CustomAppDialog::closeOpenedFrom(pages, wholePages))
        addTourNotice(scope, "What you had entered is kept, should the owner of the tour allow it again.");
}

QString nameOfTour(Scope &scope) {
    const auto tour = scope.read(selectedTourProvider);
    return tour ? '"' + tour->name + '"' : "this tour";
}

void rightsChanged(Scope &scope, const QWidget *pages, const TourRights &before, const TourRights &now) {
    const auto last = before.tabs.size() - 1;
    const TourTab tab = before.tabs[std::min<qsizetype>(scope.read(selectedTabIndexProvider), last)];
    scope.write(selectedTabIndexProvider, indexOfTab(now.tabs, tab)); // others may have come or gone before it

    const QStringList lost = partsLost(before, now);
    const bool onlyLooks = now.isReadOnly && !before.isReadOnly;
    if (lost.isEmpty() && !onlyLooks) return;
    if (!lost.isEmpty())
        addTourNotice(scope, "You may no longer see " + inOneLine(lost) + " of " + nameOfTour(scope) + ".");
    if (onlyLooks) addTourNotice(scope, "You may only look at " + nameOfTour(scope) + " now.");
    if (!now.views.seesItinerary) closeShows(scope);
    closeDialogs(scope, pages, now.views.seesItinerary ? CustomAppDialog::Pages::Stay : CustomAppDialog::Pages::Close);
}

QWidget *makeText(const QString &written, const std::function<void()> &close) {
    auto *content = new QWidget;
    auto *text = new TextField({.text = written, .lines = 12});
    auto *copy = new Button("Copy", {.kind = ButtonKind::outlined, .icon = AppIcon::copy});
    auto *done = new Button("Done");
    text->setReadOnly(true);
    text->textEdit()->setAccessibleName("What you wrote");
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::m);
    column->addWidget(text);
    column->addLayout(dialogButtons({copy, done}));
    QObject::connect(copy, &Button::clicked, content, [content, written] {
        QGuiApplication::clipboard()->setText(written);
        showOverlayToast(content, "Copied to clipboard!");
    });
    QObject::connect(done, &Button::clicked, content, close);
    return content;
}

void showWritten(Scope &scope, QWidget *pages, const DeletedTour &tour) {
    const AppDialogOptions options{
        .badge = AppIcon::notes, .title = "What You Wrote", .subtitle = tour.name, .maxWidth = 560};
    const auto forget = [tours = scope.read(tourRepositoryProvider), userId = scope.read(signedInUserIdProvider),
                         tourId = tour.id](bool isRead) {
        if (isRead) (void)tours->deletionWasRead(userId, tourId); // else he is told with the next start
    };
    (void)CustomAppDialog::show<bool>(pages, options, [&](auto close) {
        close.onLeave(forget);
        return makeText(tour.written, [close] { close(); });
    });
}

void tellOfDeletion(Scope &scope, QWidget *pages, const DeletedTour &tour) {
    const QString text = "\"" + tour.name + "\" was deleted by its owner.";
    if (tour.written.isEmpty()) {
        (void)scope.read(tourRepositoryProvider)->deletionWasRead(scope.read(signedInUserIdProvider), tour.id);
        return addTourNotice(scope, text);
    }
    showSnackBar({.text = text + " What you wrote there last was never sent.",
                  .duration = std::chrono::seconds(15),
                  .topic = tour.id,
                  .action = "Read It",
                  .onAction =
                      [&scope, pages = QPointer(pages), tour] {
                          if (pages) showWritten(scope, pages, tour);
                      },
                  .context = pages});
}

} // namespace

void followRights(Scope &scope, const QString &tourId, QWidget *home, const QWidget *pages) {
    scope.listen(tourRightsProvider(tourId), home, [=, &scope](const TourRights &before, const TourRights &now) {
        if (scope.read(activeTourIdProvider) == tourId) rightsChanged(scope, pages, before, now); // else he leaves it
    });
}

void leaveIfGone(Scope &scope, const QString &tourId, const QWidget *pages) {
    const auto tours = scope.read(tourListProvider);
    const auto isOpen = [&tourId](const Shared<Tour> &tour) { return tour->id == tourId; };
    if (tourId.isEmpty() || !tours.hasValue() || std::ranges::any_of(*tours.data, isOpen)) return;
    closeShows(scope);
    closeDialogs(scope, pages, CustomAppDialog::Pages::Close);
    if (scope.read(activeTourIdProvider) == tourId) selectTour(scope, {});
}

void tellOfDeletedTours(Scope &scope, QWidget *pages) {
    scope.watch(deletedToursProvider, pages, [&scope, pages](const QList<DeletedTour> &tours) {
        if (tours.isEmpty()) return;
        for (const DeletedTour &tour : tours) tellOfDeletion(scope, pages, tour);
        scope.write(deletedToursProvider, {});
    });
}
