#include "features/tours/presentation/tour_notes_dialog.h"

#include "core/theme/measures.h"
#include "core/widgets/shown_window.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/presentation/notes_tab.h"
#include "features/tours/presentation/reminders_tab.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notes_notifier.h"

#include <QHideEvent>
#include <QStackedWidget>
#include <QTabBar>

namespace {

class TourNotesPage : public QStackedWidget {
public:
    TourNotesPage(Scope &scope, const QString &tourId, QTabBar *tabs, std::function<void()> close);
    void leave();
    static TourNotesPage *shownFor(const QString &tourId, const QWidget *context);
    void showTab(int tab) { tabs->setCurrentIndex(tab); }

    QSize sizeHint() const override { return {452, 320}; }

protected:
    void hideEvent(QHideEvent *event) override;

private:
    void show(const AsyncValue<Shared<Tour>> &tour);
    UnsavedNotes unsaved() const;
    Task<> saveAndClose();

    TourNotesNotifier &keeper() const { return scope.notifier(tourNotesProvider(tourId)); }

    Scope &scope;
    const QString tourId;
    QTabBar *const tabs;
    const std::function<void()> close;
    TextLabel *const problem;
    NotesTab *const notes;
    RemindersTab *const reminders;
    std::optional<Task<>> leaving;
    bool isSaved = false;
};

QWidget *centred(QWidget *widget) {
    auto *page = new QWidget;
    (new QVBoxLayout(page))->addWidget(widget, 0, Qt::AlignCenter);
    return page;
}

TourNotesPage::TourNotesPage(Scope &scope, const QString &tourId, QTabBar *tabs, std::function<void()> close)
    : scope(scope),
      tourId(tourId),
      tabs(tabs),
      close(std::move(close)),
      problem(new TextLabel({}, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter})),
      notes(new NotesTab(scope, tourId)),
      reminders(new RemindersTab(scope, tourId)) {
    setAccessibleName("Notes and reminders");
    addWidget(notes);
    addWidget(reminders);
    addWidget(centred(new Spinner));
    addWidget(problem);
    connect(tabs, &QTabBar::currentChanged, this, [this] { show(this->scope.read(tourNotesProvider(this->tourId))); });
    scope.watch(tourNotesProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) { show(tour); });
}

TourNotesPage *TourNotesPage::shownFor(const QString &tourId, const QWidget *context) {
    for (auto *each : shownWindow(context)->findChildren<QStackedWidget *>())
        if (auto *page = dynamic_cast<TourNotesPage *>(each); page && page->isVisible() && page->tourId == tourId)
            return page;
    return nullptr;
}

void TourNotesPage::show(const AsyncValue<Shared<Tour>> &tour) {
    constexpr int loading = 2, failed = 3;
    problem->setText(tour.error);
    if (tour.hasValue()) {
        notes->show((*tour.data)->notes);
        reminders->show((*tour.data)->reminders);
    }
    setCurrentIndex(tour.hasValue() ? tabs->currentIndex() : tour.hasError() ? failed : loading);
}

UnsavedNotes TourNotesPage::unsaved() const {
    return {
        .notes = notes->unsaved(), .newReminder = reminders->newReminder(), .reminderText = reminders->editedText()};
}

void TourNotesPage::leave() {
    if (!leaving || leaving->ready()) leaving = saveAndClose();
}

Task<> TourNotesPage::saveAndClose() {
    notes->setLeaving(true);
    if (const UnsavedNotes left = unsaved(); !left.isEmpty()) {
        const TourOutcome outcome = co_await keeper().save(left);
        if (!outcome && !co_await showConfirmationDialog(this, "Close Without Saving?", outcome.problem, "Close",
                                                         {.isDestructive = true, .icon = AppIcon::warning}))
            co_return notes->setLeaving(false);
    }
    reminders->clearInput();
    isSaved = true;
    close();
}

// The dialog may also be closed without the user's doing: with its window, or because the session ends.
void TourNotesPage::hideEvent(QHideEvent *event) {
    QStackedWidget::hideEvent(event);
    if (event->spontaneous() || isSaved) return;
    isSaved = true;
    if (const UnsavedNotes left = unsaved(); !left.isEmpty()) (void)tellProblem(nullptr, keeper().save(left));
    reminders->clearInput();
}

} // namespace

Task<> TourNotesDialog::show(Scope &scope, QWidget *context, QString tourId, Tab initialTab) {
    if (auto *page = TourNotesPage::shownFor(tourId, context)) co_return page->showTab(initialTab);
    auto *tabs = new QTabBar;
    tabs->setDrawBase(false);
    tabs->addTab("Notes");
    tabs->addTab("Reminders");
    tabs->setCurrentIndex(initialTab);
    const AppDialogOptions options{.titleView = tabs,
                                   .maxWidth = 500,
                                   .maxHeight = 400,
                                   .minHeight = 400,
                                   .contentPadding = QMargins(Space::s, Space::xs, Space::s, Space::m),
                                   .contentScrolls = false};
    co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        auto *page = new TourNotesPage(scope, tourId, tabs, [close] { close(); });
        close.onDismiss([page] { page->leave(); });
        return page;
    });
}
