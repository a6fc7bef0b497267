#include "features/tour_setup/presentation/step_dates.h"

#include "features/tours/presentation/tour_dates_field.h"

StepDates::StepDates(const WizardPageSpec &spec)
    : WizardPage(spec, "Setting a tour duration helps the AI plan your itinerary and manage your booking pipeline."),
      dates(new TourDatesField(scope, {.dates = data.dates,
                                       .onlyAhead = true,
                                       .required = true,
                                       .explainsModes = true,
                                       .onChanged = [this](const TourDates &chosen) {
                                           data.dates = chosen;
                                           onChanged();
                                       }})) {
    column->addWidget(dates);
}

QWidget *StepDates::firstStop() { return dates; }
