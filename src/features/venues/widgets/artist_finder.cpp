#include "features/venues/widgets/artist_finder.h"

#include "core/platform/installation.h"
#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/keyed_flow.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/app_stats_card.h"
#include "features/shared/widgets/choice_chip.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/tours/domain/venue_rows.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/research_choices_notifier.h"
#include "features/venues/providers/researched_artists_provider.h"
#include "features/venues/providers/venue_research.h"
#include "features/venues/widgets/artist_search.h"
#include "features/venues/widgets/finder_parts.h"
#include "features/venues/widgets/venue_type_selection.h"

#include <QApplication>
#include <QBoxLayout>

namespace {

constexpr int similarAtOnce = 60; // festivals bring hundreds of names

QString keyOf(const SimilarArtist &artist) { return artist.slug + '\n' + artist.name; }

} // namespace

ArtistFinder::ArtistFinder(Scope &scope, const QString &tour, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(tour), similarShown(similarAtOnce) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    auto *start = new Button("Find Venues", {.icon = AppIcon::search, .minimumHeight = ButtonHeight::main});
    firstSearch = makeSearch("Search for an Artist", "Enter artist name...");
    firstSearch->add(new Divider);
    firstSearch->add(new TextLabel("No artists added yet.", {.color = &AppTheme::hint}));
    nextSearch = makeSearch("Add Another Artist", "Search for an artist...");
    QWidget *artists = makeArtists(), *options = makeOptions();
    withArtists = {artists, nextSearch, options, start};
    const QList<QWidget *> parts{
        firstSearch, artists, nextSearch, options, new VenueTypeSelectionSection(scope, tourId), start, makeFigures()};
    for (QWidget *part : parts) column->addWidget(part);

    connect(start, &Button::clicked, this, &ArtistFinder::find);
    const auto allow = [this, start] {
        start->setEnabled(!this->scope.read(tourRightsProvider(tourId)).isReadOnly &&
                          !this->scope.read(researchChoicesProvider(tourId)).enabledArtistSlugs.isEmpty());
    };
    scope.watch(tourRightsProvider(tourId), this, [allow](const auto &) { allow(); });
    scope.watch(researchChoicesProvider(tourId), this, [allow](const auto &) { allow(); });
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &now) {
        showOwn(now.hasValue() ? (*now.data)->primaryArtistSlugs : QStringList());
    });
    scope.watch(researchedArtistsProvider(tourId), this, [this](const ResearchedArtists &now) {
        researched = now;
        showSimilar();
        showFigures();
    });
}

// ---- the artists ----

QWidget *ArtistFinder::makeArtists() {
    auto *clear = new Button("Clear All", {.kind = ButtonKind::text,
                                           .icon = AppIcon::trash,
                                           .foreground = AppColors::errorText,
                                           .padding = QSize(8, 4),
                                           .minimumHeight = ButtonHeight::row});
    connect(clear, &Button::clicked, this, [this] { (void)clearAll(); });
    scope.watch(tourRightsProvider(tourId), clear,
                [clear](const TourRights &rights) { clear->setEnabled(!rights.isReadOnly); });

    own = new KeyedFlow([this](const QString &slug) { return makeOwnChip(slug); });
    similar = new KeyedFlow(
        [this](const QString &key) { return makeSimilarChip(*std::ranges::find(researched.similar, key, &keyOf)); });
    moreSimilar = new Button({}, {.kind = ButtonKind::text, .minimumHeight = ButtonHeight::row});
    connect(moreSimilar, &Button::clicked, this, [this] {
        similarShown += similarAtOnce;
        showSimilar();
    });
    similarPart = new QWidget;
    auto *inSimilar = new QVBoxLayout(similarPart);
    inSimilar->setSpacing(Space::m);
    inSimilar->addWidget(new TextLabel("Discovered Similar Artists", {.role = TextRole::titleSmall, .weight = 700}));
    inSimilar->addWidget(similar);
    inSimilar->addWidget(moreSimilar, 0, Qt::AlignLeft);

    auto *card = new FinderCard("Primary Artists", clear);
    card->add(new Divider);
    card->add(own);
    card->add(similarPart);
    return card;
}

QWidget *ArtistFinder::makeOwnChip(const QString &slug) {
    const QString name = artistNameOfSlug(slug);
    const QString images = scope.read(installationProvider).gigImages.toString();
    auto *chip = new ChoiceChip(name);
    auto *isEnabled = new Toggle("Research " + name);
    isEnabled->setFixedSize(scaled(31), scaled(18));
    chip->addBefore(guarded(scope, tourId, isEnabled));
    chip->addBefore(new ArtistPicture(scope, artistPictureAddress(images, slug), 24));
    auto *removal = new RemoveButton("Delete the data of " + name,
                                     [this, name, slug] { (void)deleteArtist(name, slug, "This cannot be undone."); });
    chip->addBehind(forEditors(scope, tourId, removal));
    connect(isEnabled, &Toggle::clicked, this,
            [this, slug] { scope.notifier(researchChoicesProvider(tourId)).toggleArtistSlugEnabled(slug); });
    scope.watch(researchChoicesProvider(tourId), chip, [=](const ResearchSelection &now) {
        const bool on = now.enabledArtistSlugs.contains(slug);
        isEnabled->setChecked(on);
        chip->setHighlighted(on);
    });
    return chip;
}

QWidget *ArtistFinder::makeSimilarChip(const SimilarArtist &artist) {
    auto *chip = new ChoiceChip(artist.name);
    if (artist.slug.isEmpty()) return chip;
    const QString images = scope.read(installationProvider).gigImages.toString();
    chip->addBefore(new ArtistPicture(scope, artistPictureAddress(images, artist.slug), 28));
    auto *removal = new RemoveButton("Delete the data of " + artist.name, [this, artist] {
        (void)deleteArtist(artist.name, artist.slug, "This will remove the associated CSV file.");
    });
    chip->addBehind(forEditors(scope, tourId, removal));
    return chip;
}

void ArtistFinder::showOwn(const QStringList &slugs) {
    const bool hasArtists = !slugs.isEmpty();
    const bool isSearching = firstSearch->isAncestorOf(QApplication::focusWidget());
    own->setKeys(slugs);
    firstSearch->setVisible(!hasArtists);
    for (QWidget *part : std::as_const(withArtists)) part->setVisible(hasArtists);
    if (hasArtists && isSearching) nextSearch->setFocus();
    showFigures();
}

void ArtistFinder::showSimilar() {
    QStringList keys;
    for (const SimilarArtist &artist : researched.similar.mid(0, similarShown)) keys << keyOf(artist);
    const qsizetype others = researched.similar.size() - keys.size();
    similar->setKeys(keys);
    similarPart->setVisible(!keys.isEmpty());
    moreSimilar->setText(QString("Show More (%1)").arg(others));
    moreSimilar->setVisible(others > 0);
}

Task<> ArtistFinder::deleteArtist(QString name, QString slug, QString consequence) {
    const QString question = "Are you sure you want to delete all data collected for \"" + name + "\"? " + consequence;
    if (co_await showConfirmationDialog(this, "Delete Artist Data?", question, "Yes, Delete",
                                        {.isDestructive = true, .requireHold = true}))
        co_await tellProblem(this, deleteArtistData(scope, tourId, slug));
}

Task<> ArtistFinder::clearAll() {
    const QString question =
        "Are you sure you want to delete all collected artist data for this tour? This will remove "
        "all CSV files and reset the venue list.";
    if (co_await showConfirmationDialog(this, "Clear All Artist Data?", question, "Yes, Clear All",
                                        {.isDestructive = true, .requireHold = true}))
        co_await tellProblem(this, clearAllArtistData(scope, tourId));
}

// ---- the research ----

FinderCard *ArtistFinder::makeSearch(const QString &title, const QString &hint) {
    auto *search = new ArtistSearch(scope, tourId, hint, [this](const ArtistSearchResult &artist) {
        (void)tellProblem(this, scope.notifier(researchChoicesProvider(tourId)).addArtistToResearchList(artist.slug()));
    });
    auto *card = new FinderCard(title);
    card->add(search);
    card->setFocusProxy(search);
    return card;
}

QWidget *ArtistFinder::makeOptions() {
    similarLimit = new LimitField(scope, tourId,
                                  {.label = "Include Similar Artists",
                                   .toolTip = "Add other similar artists to your chosen similar artist, and then "
                                              "similar artists to that similar artist.",
                                   .numberLabel = "Artist Limit",
                                   .numberHint = "e.g., 20",
                                   .usual = 20});
    venueLimit =
        new LimitField(scope, tourId,
                       {.label = "Set Venue Limit",
                        .toolTip = "Stops collecting data once the specified number of unique venues has been found.",
                        .numberLabel = "Venue Limit",
                        .numberHint = "e.g., 500",
                        .usual = 500});
    auto *order = new CustomDropdown<bool>({.label = "Sort Order",
                                            .value = oldestFirst,
                                            .items = {{false, "Sort by Newest"}, {true, "Sort by Oldest"}},
                                            .onChanged = [this](bool oldest) { oldestFirst = oldest; }});
    auto *info = new IconLabel(AppIcon::info, {.color = &AppTheme::hint, .size = 20});
    setPlainToolTip(info, "Newest: Retrieves from the most recent gigs first.\n"
                          "Oldest: Retrieves from the earliest gigs first.");
    auto *options = new QWidget;
    auto *column = new QVBoxLayout(options);
    column->setSpacing(Space::s);
    column->addWidget(similarLimit);
    column->addWidget(venueLimit);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addWidget(guarded(scope, tourId, order), 1);
    row->addWidget(info);
    column->addLayout(row);
    return options;
}

void ArtistFinder::find() {
    (void)runVenueCollection(scope, tourId,
                             {.maxArtists = similarLimit->number(),
                              .oldestFirst = oldestFirst,
                              .includeSimilarArtists = similarLimit->isOn(),
                              .maxVenues = venueLimit->limit()});
}

QWidget *ArtistFinder::makeFigures() {
    venueCount = new AppStatsCard({}, "Venues Found");
    artistCount = new AppStatsCard({}, "Artists Scanned");
    figures = new QWidget;
    auto *column = new QVBoxLayout(figures);
    column->setSpacing(Space::l);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::l);
    row->addWidget(venueCount, 1);
    row->addWidget(artistCount, 1);
    column->addLayout(row);
    column->addWidget(new AppInfoBox("You can get venue capacities, locations and view all venues on a map or list in "
                                     "the 'Search results' section below."));
    return figures;
}

void ArtistFinder::showFigures() {
    venueCount->setValue(QString::number(researched.venueCount));
    artistCount->setValue(QString::number(researched.artistCount));
    figures->setVisible(researched.venueCount > 0 && nextSearch->isVisibleTo(this));
}
