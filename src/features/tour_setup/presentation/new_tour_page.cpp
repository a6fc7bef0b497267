#include "features/tour_setup/presentation/new_tour_page.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/providers/connectivity_notifier.h"
#include "core/services/tour_api.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/artists/domain/artist.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/suggestion_field.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_dates_field.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>

namespace {

QStringList namesOf(const QList<Shared<Artist>> &artists) {
    QStringList names;
    for (const auto &artist : artists)
        if (!artist->isArchived) names << artist->name;
    return names;
}

} // namespace

NewTourPage::NewTourPage(Scope &scope, std::function<void(Shared<Tour>)> close, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      close(std::move(close)),
      name(new TextField({.label = "Tour Name", .required = true})),
      artist(new SuggestionField({.label = "Artist Name", .icon = AppIcon::artist, .required = true})),
      dates(new TourDatesField(scope, {.firstDay = scope.read(clockProvider)->now().date(), .required = true})),
      done(new Button("Create Tour", {.kind = ButtonKind::filled, .icon = AppIcon::add, .minimumHeight = 48})) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    column->addWidget(new TextLabel("Name the tour, say who plays and when. Everything else can follow later.",
                                    {.color = &AppTheme::hint}));
    column->addWidget(name);
    column->addWidget(artist);
    column->addWidget(dates);
    column->addWidget(done);

    artist->offerFrom(namesOf(scope.read(artistsProvider)));
    for (TextField *field : {name, static_cast<TextField *>(artist)})
        connect(field, &TextField::textChanged, field, [field] { field->setError({}); });
    connect(name, &TextField::submitted, artist, QOverload<>::of(&QWidget::setFocus));
    connect(artist, &TextField::submitted, dates, QOverload<>::of(&QWidget::setFocus));
    connect(done, &Button::clicked, this, [this] { (void)done->busyWhile(create()); });
}

bool NewTourPage::isNew(const Artist &artist) const {
    return std::ranges::none_of(scope.read(artistsProvider), [&artist](const auto &each) { return *each == artist; });
}

std::optional<NewTour> NewTourPage::told() {
    NewTour tour{.name = name->text().trimmed(),
                 .artist = artistNamed(artist->text(), scope.read(artistsProvider)),
                 .dates = dates->dates()};
    const QString nameProblem = tourNameProblem(tour.name, scope.read(tourListProvider).value());
    const QString artistProblem = tour.artist.name.isEmpty() ? "Please enter an artist name"
                                  : isNew(tour.artist) && !scope.read(canCreateArtistProvider)
                                      ? "You do not have permission to add new artists for this account. Please select "
                                        "an existing artist or contact the account owner."
                                      : QString();
    name->setError(nameProblem);
    artist->setError(artistProblem);
    const QString datesProblem = problemOf(tour.dates);
    dates->setError(datesProblem);
    if (!nameProblem.isEmpty())
        name->setFocus();
    else if (!artistProblem.isEmpty())
        artist->setFocus();
    else if (!datesProblem.isEmpty())
        dates->setFocus();
    else
        return tour;
    return {};
}

Task<bool> NewTourPage::isTaken(QString name) {
    if (scope.read(isOfflineProvider)) co_return false;
    try {
        co_return co_await scope.read(apiProvider<TourApi>)->checkTourName(name);
    } catch (const std::exception &) {
        co_return false;
    }
}

Task<> NewTourPage::create() {
    const auto tour = told();
    if (!tour) co_return;
    if (co_await isTaken(tour->name)) {
        name->setError("A tour with this name already exists for this account.");
        co_return name->setFocus();
    }
    if (isNew(tour->artist)) (void)scope.notifier(settingsProvider).addArtist(tour->artist);
    const TourOutcome outcome = co_await scope.notifier(tourListProvider).createTour(tour->fields());
    if (!outcome) co_return showSnackBar({.text = outcome.problem, .background = &AppTheme::error, .context = this});
    close(outcome.tour);
}

bool NewTourPage::holdsInput() const {
    return !name->text().isEmpty() || !artist->text().isEmpty() || dates->dates().start;
}
