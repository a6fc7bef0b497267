#include "features/artists/presentation/artist_management_dialog.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/record_rows.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/shown_window.h"
#include "core/widgets/text_label.h"
#include "features/artists/domain/artist_roster.h"
#include "features/artists/presentation/artist_form.h"
#include "features/artists/presentation/artist_row.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/alert_dialog.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/second_press.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QStackedWidget>

namespace {

using Artists = QList<Shared<Artist>>;
using Close = CustomAppDialog::Closer<bool>;

constexpr int ring = Space::s; // what focus rings need around the content, or its edge would cut them

QString quoted(const Artist &artist) { return '"' + artist.name + '"'; }

// The rows of one tab, or a hint where there are none.
class ArtistList : public QStackedWidget {
public:
    ArtistList(AppIcon icon, const QString &text, const QString &hint) : rows(new RecordRows<ArtistRow>) {
        auto *absence = new QWidget;
        auto *column = new QVBoxLayout(absence);
        column->setSpacing(Space::xs);
        column->addStretch();
        column->addWidget(new IconLabel(icon, {.color = &AppTheme::hint, .size = 40}), 0, Qt::AlignHCenter);
        column->addSpacing(Space::s);
        column->addWidget(new TextLabel(text, {.weight = 600, .alignment = Qt::AlignCenter}));
        column->addWidget(new TextLabel(hint, {.role = TextRole::bodySmall, .alignment = Qt::AlignCenter}));
        column->addStretch();
        addWidget(absence);
        auto *list = new QWidget;
        auto *top = new QVBoxLayout(list);
        top->setContentsMargins(0, 0, Space::s, 0); // for the scroll bar
        top->addWidget(rows);
        top->addStretch();
        addWidget(new ScrollView(list));
    }

    template<class Make> void show(const Artists &artists, Make makeRow) {
        rows->show(artists, makeRow);
        setCurrentIndex(artists.isEmpty() ? 0 : 1);
    }

private:
    RecordRows<ArtistRow> *const rows;
};

const DialogHead listHead{
    .badge = AppIcon::group, .title = "Manage Artists", .subtitle = "Manage roster and artist profiles"};

class ArtistManagementDialog : public QStackedWidget {
public:
    ArtistManagementDialog(Scope &scope, Close close);

    // As high whatever it shows, and lower in a low window.
    QSize sizeHint() const override { return {QStackedWidget::sizeHint().width(), scaled(370) + 2 * ring}; }
    bool hasHeightForWidth() const override { return false; }

private:
    QWidget *makeListView();
    void showArtists(const Artists &artists);
    void showForm(ArtistFormSpec spec);
    Task<> save(Artist artist, Artist before);
    void showList();
    void add();
    void edit(Artist artist);
    Task<> archive(Artist artist);
    Task<> restore(Artist artist);
    Task<> remove(Artist artist);
    bool mayChange(const QString &refusal);

    Scope &scope;
    const Close close;
    SettingsNotifier &settings;
    WorkspaceNavigation *const tabs;
    ArtistList *const active, *const archived;
    ArtistFormContent *form = nullptr;
};

const QString mayNotAdd = "You do not have permission to add new artists for this account. "
                          "Please contact the account owner.";
const QString mayNotChange = "You do not have permission to change the artists of this account. "
                             "Please contact the account owner.";

ArtistManagementDialog::ArtistManagementDialog(Scope &scope, Close closer)
    : scope(scope),
      close(std::move(closer)),
      settings(scope.notifier(settingsProvider)),
      tabs(new WorkspaceNavigation({{"Active", AppIcon::artist}, {"Archived", AppIcon::archive}})),
      active(new ArtistList(AppIcon::group, "No active artists yet", "Add your first artist below to get started.")),
      archived(new ArtistList(AppIcon::archive, "No archived artists", "Archived artists will show up here.")) {
    close.setHead(listHead);
    close.holdsInput([this] { return form && form->holdsInput(); });
    close.onLeave([this](bool isDone) {
        if (form) form->leave(isDone);
    });
    addWidget(makeListView());
    scope.watch(artistsProvider, this, [this](const Artists &artists) { showArtists(artists); });
}

QWidget *ArtistManagementDialog::makeListView() {
    auto *lists = new QStackedWidget;
    lists->addWidget(active);
    lists->addWidget(archived);
    connect(tabs, &WorkspaceNavigation::selected, lists, &QStackedWidget::setCurrentIndex);
    auto *addArtist = new Button("Add Artist", {.kind = ButtonKind::filled, .icon = AppIcon::add});
    connect(addArtist, &Button::clicked, this, &ArtistManagementDialog::add);

    auto *view = new QWidget;
    auto *column = new QVBoxLayout(view);
    column->setContentsMargins(ring, ring, ring, ring);
    column->setSpacing(Space::m);
    column->addWidget(tabs);
    column->addWidget(lists, 1);
    column->addWidget(addArtist);
    return view;
}

void ArtistManagementDialog::showArtists(const Artists &artists) {
    const ArtistRoster roster = rosterOf(artists);
    const auto count = [](const Artists &list) { return int(list.size()); };
    const auto archivedCount = roster.archived.isEmpty() ? std::nullopt : std::optional(count(roster.archived));
    tabs->setDestinations(
        {{"Active", AppIcon::artist, count(roster.active)}, {"Archived", AppIcon::archive, archivedCount}});

    const auto editing = [this](const Artist &artist) { edit(artist); };
    active->show(roster.active, [&](const auto &) {
        return new ArtistRow(scope,
                             {{AppIcon::edit, "Edit Artist", &AppTheme::selectedTab, editing},
                              {AppIcon::archive, "Archive Artist", AppColors::pendingText,
                               [this](const Artist &artist) { (void)archive(artist); }}},
                             editing);
    });
    archived->show(roster.archived, [this](const auto &) {
        return new ArtistRow(scope, {{AppIcon::restore, "Restore Artist", &AppTheme::selectedTab,
                                      [this](const Artist &artist) { (void)restore(artist); }},
                                     {AppIcon::trash, "Delete Artist", AppColors::errorText,
                                      [this](const Artist &artist) { (void)remove(artist); }}});
    });
}

// ---- adding and editing ----

void ArtistManagementDialog::showForm(ArtistFormSpec spec) {
    spec.onSave = [this](const Artist &artist, const Artist &before) { return save(artist, before); };
    spec.onCancel = spec.head.onBack = [this] { showList(); };
    close.setHead(spec.head);
    form = new ArtistFormContent(scope, std::move(spec));
    form->layout()->setContentsMargins(ring, ring, ring, ring);
    setCurrentIndex(addWidget(new ScrollView(form)));
    form->setFocus();
}

// The right may have been taken while he wrote.
Task<> ArtistManagementDialog::save(Artist artist, Artist before) {
    if (!scope.read(canCreateArtistProvider)) throw std::runtime_error(mayNotChange.toStdString());
    co_await settings.updateArtist(std::move(artist), std::move(before)); // also adds one
}

void ArtistManagementDialog::showList() {
    if (!form) return; // it was saved while the user was asked
    std::exchange(form, nullptr)->leave(true);
    QWidget *view = currentWidget();
    close.setHead(listHead);
    setCurrentIndex(0);
    stopSecondPress(window());
    view->deleteLater();
}

bool ArtistManagementDialog::mayChange(const QString &refusal) {
    if (scope.read(canCreateArtistProvider)) return true;
    (void)showAlert(this, {.title = "Permission Denied", .text = refusal});
    return false;
}

void ArtistManagementDialog::add() {
    if (mayChange(mayNotAdd))
        showForm({.head = {.badge = AppIcon::personAdd, .title = "Add Artist"}, .submitLabel = "Add Artist"});
}

void ArtistManagementDialog::edit(Artist artist) {
    if (mayChange(mayNotChange))
        showForm({.head = {.badge = AppIcon::edit, .title = "Edit Artist"},
                  .submitLabel = "Save Changes",
                  .artist = std::move(artist)});
}

// ---- archiving and deleting ----

Task<> ArtistManagementDialog::archive(Artist artist) {
    if (!mayChange(mayNotChange)) co_return;
    const QString question = "Are you sure you want to archive " + quoted(artist) +
                             "? They will no longer appear in the active artists list, but their data will be "
                             "preserved.";
    if (co_await showConfirmationDialog(this, "Archive Artist?", question, "Archive"))
        (void)tellFailure(this, settings.archiveArtist(artist));
}

Task<> ArtistManagementDialog::restore(Artist artist) {
    if (!mayChange(mayNotChange)) co_return;
    const QString question =
        "Are you sure you want to restore " + quoted(artist) + "? They will reappear in your active artists list.";
    if (co_await showConfirmationDialog(this, "Restore Artist?", question, "Restore"))
        (void)tellFailure(this, settings.restoreArtist(artist.id));
}

Task<> ArtistManagementDialog::remove(Artist artist) {
    if (!mayChange(mayNotChange)) co_return;
    const auto tours = scope.read(tourListProvider);
    const QString obstacle =
        !tours.hasValue() ? "Your tours are still being loaded, and this artist may be linked to one of them. "
                            "Please try again in a moment."
        : isOnTour(artist, *tours.data) ? "This artist cannot be deleted because they are linked to one or more tours."
                                        : QString();
    if (!obstacle.isEmpty())
        co_return co_await showAlert(this,
                                     {.title = "Cannot Delete Artist", .text = obstacle, .icon = AppIcon::warning});
    const QString question =
        "Are you sure you want to permanently delete " + quoted(artist) + "? This action cannot be undone.";
    if (co_await showConfirmationDialog(this, "Delete Artist?", question, "Delete", {.isDestructive = true}))
        (void)tellFailure(this, settings.deleteArtist(artist.id));
}

} // namespace

Task<> showArtistManagementDialog(Scope &scope, QWidget *context) {
    QMargins padding = dialogPadding(shownWindow(context)->width()) - ring;
    padding.setTop(Space::m - ring);
    const AppDialogOptions options{
        .maxWidth = 520, .maxHeight = 580, .closeToolTip = "Close", .contentPadding = padding, .contentScrolls = false};
    co_await CustomAppDialog::show<bool>(
        context, options, [&scope](const Close &close) { return new ArtistManagementDialog(scope, close); });
}

QWidget *makeManageArtistsRow(Scope &scope, const QString &text, std::function<void()> closeList) {
    auto *manage =
        new Button(text, {.kind = ButtonKind::text, .icon = AppIcon::group, .weight = 500, .alignment = Qt::AlignLeft});
    QObject::connect(manage, &Button::clicked, manage, [&scope, closeList = std::move(closeList)] {
        (void)showArtistManagementDialog(scope, nullptr);
        closeList();
    });
    return manage;
}
