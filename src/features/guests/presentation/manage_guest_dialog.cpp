#include "features/guests/presentation/manage_guest_dialog.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/guests/domain/guest_access.h"
#include "features/guests/presentation/tour_access_card.h"
#include "features/guests/providers/guest_list_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/switch_row.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/tours/providers/tour_list_notifier.h"

namespace {

using Close = CustomAppDialog::Closer<bool>;

constexpr int usualCard = 64;

// As it is shown: no right is left open.
Guest asShown(Guest guest) {
    const Guest stored = guest;
    for (auto &[tourId, permissions] : guest.tourPermissions) permissions = permissionsOn(stored, tourId);
    return withReadOnly(std::move(guest), guest.isReadOnly);
}

class GuestAccessForm : public QWidget {
public:
    GuestAccessForm(Scope &scope, const Guest &guest, const Close &close)
        : scope(scope), close(close), guest(asShown(guest)) {
        auto *page = new QWidget;
        auto *column = new QVBoxLayout(page);
        column->setContentsMargins(0, 0, Space::m, 0); // for the scroll bar
        column->setSpacing(Space::s);
        column->addWidget(readOnly = addSwitch({.title = "Global Read Only Mode",
                                                .description = "Prevent this guest from making any changes across all "
                                                               "tours.",
                                                .icon = AppIcon::lock},
                                               [this](bool on) { return withReadOnly(this->guest, on); }));
        column->addWidget(
            tourCreation =
                addSwitch({.title = "Allow Tour Creation",
                           .description = "Permit this guest to create new tours with your artists.",
                           .icon = AppIcon::add},
                          [this](bool on) { return withCreationRight(this->guest, &Guest::allowTourCreation, on); }));
        column->addWidget(
            artistCreation =
                addSwitch({.title = "Allow Artist Creation",
                           .description = "Permit this guest to create new artists for your account.",
                           .icon = AppIcon::artist},
                          [this](bool on) { return withCreationRight(this->guest, &Guest::allowArtistCreation, on); }));
        column->addSpacing(Space::s);
        column->addWidget(makeToursHeading());
        column->addWidget(waiting = new Spinner, 0, Qt::AlignHCenter);
        column->addWidget(absence = new TextLabel({}, {.color = &AppTheme::hint}));
        column->addWidget(cards = new LazyRows([this](int place) { return makeCard(place); },
                                               [](int) { return scaled(usualCard); }, Space::s));
        column->addStretch();

        auto *save = new Button("Save && Close", {.kind = ButtonKind::filled});
        save->setAccessibleName("Save & Close");
        connect(save, &Button::clicked, this, [this, save] { (void)save->busyWhile(store()); });
        auto *whole = columnIn(this, Space::l);
        whole->addWidget(new ScrollView(page), 1);
        whole->addLayout(dialogButtons({save}));
        close.holdsInput([this] { return isEdited; });
        scope.watch(tourListProvider, this, [this](const AsyncValue<TourRefs> &list) { showTours(list); });
    }

private:
    SwitchRow *addSwitch(const SwitchRowSpec &spec, const std::function<Guest(bool on)> &edited) {
        auto *row = new SwitchRow(spec);
        connect(row, &SwitchRow::wanted, this, [this, edited](bool on) { edit(edited(on)); });
        return row;
    }

    QWidget *makeToursHeading() {
        all = new Button({}, {.kind = ButtonKind::text, .minimumHeight = ButtonHeight::row});
        connect(all, &Button::clicked, this, [this] { (void)all->busyWhile(assignAll(!areAllAssigned())); });
        auto *heading = new QWidget;
        auto *row = new QHBoxLayout(heading);
        row->addWidget(new TextLabel("Tours & Permissions", {.role = TextRole::titleMedium, .weight = 700}), 1);
        row->addWidget(all);
        return heading;
    }

    QWidget *makeCard(int place) {
        const QString id = tours[place]->id;
        auto *card = new TourAccessCard(
            {.assign = [this, id](bool on) { (void)assign(id, on); },
             .setRight = [this, id](TourRight right, bool on) { edit(withTourRight(guest, id, right, on)); },
             .setReadOnly = [this, id](bool on) { edit(withTourReadOnly(guest, id, on)); }});
        showCard(card, *tours[place]);
        return card;
    }

    void showCard(TourAccessCard *card, const Tour &tour) {
        card->show({.name = tour.name,
                    .artist = tour.artist,
                    .isAssigned = guest.assignedTours.contains(tour.id),
                    .isBeingAssigned = beingAssigned.contains(tour.id),
                    .isReadOnlyEverywhere = guest.isReadOnly,
                    .permissions = permissionsOn(guest, tour.id)});
    }

    void showTours(const AsyncValue<TourRefs> &list) {
        tours = list.value();
        waiting->setVisible(!list.hasValue() && !list.hasError());
        absence->setVisible(tours.isEmpty() && waiting->isHidden());
        absence->setText(list.hasValue() ? "No tours available." : "Error loading tours: " + list.error);
        QList<qint64> keys;
        for (const auto &tour : std::as_const(tours)) {
            if (!numbers.contains(tour->id)) numbers.insert(tour->id, numbers.size());
            keys << numbers[tour->id];
        }
        cards->setKeys(keys);
        show();
    }

    void show() {
        readOnly->setChecked(guest.isReadOnly);
        tourCreation->setChecked(guest.allowTourCreation);
        artistCreation->setChecked(guest.allowArtistCreation);
        readOnly->setVisible(!guest.allowTourCreation && !guest.allowArtistCreation);
        tourCreation->setVisible(!guest.isReadOnly);
        artistCreation->setVisible(!guest.isReadOnly);
        all->setVisible(!tours.isEmpty());
        all->setText(areAllAssigned() ? "Clear Selection" : "Select All");
        for (int place = 0; place < tours.size(); ++place)
            if (QWidget *card = cards->row(place)) showCard(static_cast<TourAccessCard *>(card), *tours[place]);
    }

    void edit(Guest edited) {
        guest = std::move(edited);
        isEdited = true;
        show();
    }

    // ---- assigning tours, which counts at once

    bool areAllAssigned() const {
        return std::ranges::all_of(tours, [this](const auto &tour) { return guest.assignedTours.contains(tour->id); });
    }

    void showAssigned(const QStringList &tourIds, bool isAssigned) {
        for (const QString &tourId : tourIds) guest = withAssignedTour(guest, tourId, isAssigned);
        show();
    }

    // After a failure only the web service knows which of them it has taken.
    void showAsListed(const QStringList &tourIds) {
        const QList<Guest> listed = scope.read(guestListProvider).value();
        const auto known = std::ranges::find(listed, guest.id, &Guest::id);
        for (const QString &tourId : tourIds)
            showAssigned({tourId}, known != listed.end() && known->assignedTours.contains(tourId));
    }

    Task<> assign(QString tourId, bool isAssigned) {
        GuestListNotifier &guests = scope.notifier(guestListProvider);
        beingAssigned << tourId;
        showAssigned({tourId}, isAssigned);
        const auto change = isAssigned ? guests.assignTour(guest.id, tourId) : guests.unassignTour(guest.id, tourId);
        const bool isDone = co_await tellFailure(this, change, "Error updating tour: ");
        beingAssigned.removeAll(tourId);
        isDone ? show() : showAsListed({tourId});
    }

    Task<> assignAll(bool isAssigned) {
        QStringList others;
        for (const auto &tour : std::as_const(tours))
            if (guest.assignedTours.contains(tour->id) != isAssigned) others << tour->id;
        showAssigned(others, isAssigned);
        const auto change = scope.notifier(guestListProvider).assignTours(guest.id, others, isAssigned);
        if (!co_await tellFailure(this, change, "Error toggling tours: ")) showAsListed(others);
    }

    Task<> store() {
        if (!co_await tellFailure(this, scope.notifier(guestListProvider).updateGuestPermissions(guest), "Error: "))
            co_return;
        close(true);
    }

    Scope &scope;
    const Close close;
    Guest guest; // as it is to be
    bool isEdited = false;
    TourRefs tours;
    QHash<QString, qint64> numbers; // cards are known by them
    QStringList beingAssigned;
    SwitchRow *readOnly, *tourCreation, *artistCreation;
    Button *all;
    QWidget *waiting;
    TextLabel *absence;
    LazyRows *cards;
};

} // namespace

Task<> manageGuest(Scope &scope, QWidget *context, Guest guest) {
    const AppDialogOptions options{.badge = AppIcon::guest,
                                   .title = "Manage Guest Access",
                                   .subtitle = guest.name + " • " + guest.email,
                                   .maxWidth = 650,
                                   .contentScrolls = false};
    co_await CustomAppDialog::show<bool>(context, options,
                                         [&](const Close &close) { return new GuestAccessForm(scope, guest, close); });
}
