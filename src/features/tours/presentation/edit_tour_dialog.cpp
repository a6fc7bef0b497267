#include "features/tours/presentation/edit_tour_dialog.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/tour_edit.h"
#include "features/tours/presentation/color_choice.h"
#include "features/tours/presentation/delete_tour.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/presentation/tour_dates_field.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/work/widgets/kept_input.h"

#include <QBoxLayout>
#include <QPointer>

namespace {

QColor halfRed() { return withOpacity(AppTheme::current().error, 0.5); }

enum class NextStep { DeleteTour };
using Close = CustomAppDialog::Closer<NextStep>;

class EditTourForm : public QWidget {
public:
    EditTourForm(Scope &scope, Shared<Tour> tour, Close close);

private:
    QLayout *makeButtons();
    TourDetails details() const;
    Task<> save();
    Task<bool> agreesToLoss(JsonObject changes);

    Scope &scope;
    const Shared<Tour> tour;
    const Close close;
    TourDetails shown; // at first
    TextField *const name, *const artist, *const manager, *const agent;
    TourDatesField *const dates;
    ColorChoice *const color;
};

EditTourForm::EditTourForm(Scope &scope, Shared<Tour> edited, Close close)
    : scope(scope),
      tour(std::move(edited)),
      close(std::move(close)),
      name(new TextField({.label = "Tour Name", .text = tour->name})),
      artist(new TextField({.label = "Artist Name", .text = tour->artist})),
      manager(new TextField({.label = "Tour Manager", .text = tour->tourManager.value_or(QString())})),
      agent(new TextField({.label = "Booking Agent", .text = tour->bookingAgent.value_or(QString())})),
      dates(new TourDatesField(scope, {.dates = TourDetails::of(*tour).dates})),
      color(new ColorChoice(tour->color)) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::m);
    column->addWidget(new Divider);
    for (TextField *field : {name, artist, manager, agent}) {
        column->addWidget(field);
        connect(field, &TextField::textChanged, field, [field] { field->setError({}); });
    }
    column->addSpacing(Space::xs);
    column->addWidget(dates);
    column->addWidget(color);
    column->addSpacing(Space::s);
    column->addLayout(makeButtons());
    shown = details();
    this->close.holdsInput([this] { return details() != shown; });
    const auto readDates = [this] {
        JsonObject fields;
        write(dates->dates(), fields);
        return fields;
    };
    keepInput(scope, this->close, this, "tour/" + tour->id,
              {name,
               artist,
               manager,
               agent,
               {"Tour Dates", readDates, [this](const Json &fields) { dates->set(datesIn(fields.map())); }},
               {"Color", [this] { return color->key(); }, [this](const Json &key) { color->setKey(key.toString()); }}});
}

QLayout *EditTourForm::makeButtons() {
    const QSize padding(Space::s, Space::m);
    auto *deletion = new Button("Delete Tour", {.kind = ButtonKind::outlined,
                                                .icon = AppIcon::trash,
                                                .foreground = AppColors::errorText,
                                                .border = &halfRed,
                                                .padding = padding});
    auto *saving = new Button("Save Changes", {.kind = ButtonKind::filled, .padding = padding});
    saving->setDefault(true);
    connect(deletion, &Button::clicked, this, [this] { close.leaveWith(NextStep::DeleteTour); });
    connect(saving, &Button::clicked, this, [this, saving] { (void)saving->busyWhile(save()); });
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    for (Button *each : {deletion, saving}) {
        each->setMinimumWidth(1); // a large text is cut in a narrow window
        row->addWidget(each, 1);
    }
    return row;
}

TourDetails EditTourForm::details() const {
    return {.name = name->text(),
            .artist = artist->text(),
            .tourManager = manager->text(),
            .bookingAgent = agent->text(),
            .dates = dates->dates(),
            .color = color->key()};
}

Task<> EditTourForm::save() {
    const TourDetails edited = details();
    const TourDetailsProblems problems = problemsOf(edited, tour->id, scope.read(tourListProvider).value());
    name->setError(problems.name);
    artist->setError(problems.artist);
    if (!problems.name.isEmpty()) co_return name->setFocus();
    if (!problems.artist.isEmpty()) co_return artist->setFocus();
    const JsonObject changes = edited.changes(*tour, scope.read(artistsProvider));
    if (!co_await agreesToLoss(changes) || tellIfReadOnly(scope, tour->id, this)) co_return;
    const auto saved = scope.notifier(tourListProvider).editTour(tour->id, changes, "Tour Details Updated");
    if (co_await tellProblem(this, saved)) close();
}

// A slip in the calendar must not cost a confirmed show, or the booking of a ferry.
Task<bool> EditTourForm::agreesToLoss(JsonObject changes) {
    const TourRefs tours = scope.read(tourListProvider).value();
    const auto now =
        std::ranges::find_if(tours, [this](const auto &each) { return each->id == tour->id && !each->isSummary; });
    const auto days = daysLeftOut(now == tours.end() ? *tour : **now, changes);
    if (days.isEmpty()) co_return true;
    co_return co_await showConfirmationDialog(this, "Remove " + nameOf(days) + '?',
                                              warningAbout(days, scope.read(dateFormatProvider)), "Remove",
                                              {.isDestructive = true});
}

} // namespace

Task<> EditTourDialog::show(Scope &scope, QWidget *context, Shared<Tour> tour) {
    const QPointer<QWidget> screen = context;
    if (tour->isSummary)
        tour = co_await scope.notifier(tourListProvider).loadTourDetails(tour->id);
    else // somebody may have planned it anew on another computer: added days belong into that plan
        (void)scope.read(tourRepositoryProvider)->refreshTour(scope.read(signedInUserIdProvider), tour->id);
    if (!screen) co_return;
    if (!tour || tour->isSummary)
        co_return showSnackBar({.text = "This tour isn't on this computer yet. Connect to the internet and try again.",
                                .background = &AppTheme::error,
                                .context = screen});
    const AppDialogOptions options{.badge = AppIcon::edit,
                                   .titleView =
                                       new TextLabel("Edit " + tour->name, {.weight = 700, .size = 22, .maxLines = 1}),
                                   .maxWidth = 600};
    const auto next = co_await CustomAppDialog::show<NextStep>(
        screen, options, [&](const Close &close) { return new EditTourForm(scope, tour, close); });
    if (next == NextStep::DeleteTour) co_await deleteTour(screen, scope, tour);
}
