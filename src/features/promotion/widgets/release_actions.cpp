#include "features/promotion/widgets/release_actions.h"

#include "core/providers/pdf_service_provider.h"
#include "features/papers/providers/open_paper.h"
#include "features/papers/widgets/document_viewer_dialog.h"
#include "features/papers/widgets/edit_document_dialog.h"
#include "features/promotion/domain/release_order.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"

#include <QPointer>

namespace {

using Screen = QPointer<QWidget>;

auto find(Scope &scope, const QString &tourId, const PaperKey &key) {
    return openPaper(scope, &Tour::savedPressReleases, tourId, key);
}

Task<bool> save(Scope &scope, QString tourId, PaperKey key) {
    const auto open = find(scope, tourId, key);
    if (!open) co_return false;
    co_return co_await scope.read(pdfServiceProvider)->generateAndSavePressRelease(open.tour, open.paper->content);
}

} // namespace

Task<> previewRelease(Scope &scope, QWidget *screen, QString tourId, PaperKey key) {
    const auto open = find(scope, tourId, key);
    if (!open) co_return;
    co_await showDocumentViewerDialog(
        scope, screen, {.title = open.paper->title, .text = open.paper->content, .download = [&scope, tourId, key] {
                            return save(scope, tourId, key);
                        }});
}

Task<> editRelease(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const auto open = find(scope, tourId, key);
    if (!open) co_return;
    const auto tour = TourNotifier::keep(scope, tourId); // another one may be open when the user saves
    const EditedDocument edited{.title = "Edit " + open.paper->title,
                                .text = open.paper->content,
                                .placeholder = "Edit your press release...",
                                .form = "press release text/" + tourId + '/' + key.id};
    const auto text = co_await editDocument(scope, screen, edited);
    if (!text) co_return;
    const auto storing = tour->change([release = open.paper, text = *text](Tour latest) {
        return withReleaseText(std::move(latest), *release, text);
    });
    co_await tellProblem(screen, keepUntilStored(scope, edited.form, storing));
}

Task<> downloadRelease(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    if (co_await tellFailure(screen, save(scope, tourId, key), "The press release could not be saved: "))
        showSnackBar({.text = "Press release downloaded successfully.", .background = successColor, .context = screen});
}

Task<> deleteRelease(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const auto tour = TourNotifier::keep(scope, tourId);
    if (co_await showConfirmationDialog(screen, "Delete Press Release?",
                                        "Are you sure you want to permanently delete this press release? This action "
                                        "cannot be undone.",
                                        "Delete", {.isDestructive = true}))
        co_await tellProblem(screen, tour->change([key](Tour latest) { return withoutPaper(std::move(latest), key); }));
}
