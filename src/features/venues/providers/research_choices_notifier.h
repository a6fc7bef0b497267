#pragma once
// Where and for whom the venue research of a tour looks. The tour keeps it all, but for the artists that are left out
// for a while.
#include "features/tours/providers/tour_outcome.h"
#include "features/venues/domain/research_choices.h"

struct ResearchSelection {
    QStringList enabledArtistSlugs; // of the tour's artists
    ResearchChoices choices;
    bool operator==(const ResearchSelection &) const = default;
};

class ResearchChoicesNotifier : public Notifier<ResearchSelection> {
public:
    ResearchChoicesNotifier(Ref &ref, QString tourId);
    void started() override;

    Task<TourOutcome> addArtistToResearchList(QString slug);
    void toggleArtistSlugEnabled(const QString &slug); // until the tour is left

    Task<TourOutcome> addCityToResearchList(QString city);
    Task<TourOutcome> removeCityFromResearchList(QString city);
    Task<TourOutcome> updateVenueTypeFilters(QStringList types, bool includeUnknown);

private:
    void show();
    Task<TourOutcome> change(std::function<void(ResearchChoices &choices)> edit);

    const QString tourId;
    QStringList disabledSlugs;
};

inline constexpr NotifierFamily<ResearchChoicesNotifier> researchChoicesProvider{whileWatched}; // by tour id
