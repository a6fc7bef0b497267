#pragma once
// The pages of the tour setup wizard: which there are, and when one has been answered.
#include "features/tour_setup/domain/wizard_tour_data.h"

enum class WizardStep {
    NameAndArtist,
    Dates,
    Country,
    VenueDiscovery,
    Logistics,
    VenueSize,
    VenueType,
    Pacing,
    VenueInstructions,
};

QList<WizardStep> wizardSteps(const WizardTourData &data); // in their order, without those that have nothing to ask
WizardTourData withoutHidden(WizardTourData data);         // without what was answered on a page that has gone since
QString titleOf(WizardStep step);
QString missingOn(WizardStep step, const WizardTourData &data); // what has to be answered first; empty when nothing has

// How many shows in a row, and how many days off behind them.
int totalTourDays(const TourDates &dates); // 15 when they aren't known
struct TourPace {
    int consecutiveNights, restDays;
    bool operator==(const TourPace &) const = default;
};
TourPace fitted(TourPace pace, int tourDays);
// Without a limit there are no days off; with one again, there are as many as were chosen last.
TourPace withNights(TourPace pace, int nights, int chosenRestDays, int tourDays);

QString withSuggestion(const QString &instructions, const QString &phrase); // in a line of its own
