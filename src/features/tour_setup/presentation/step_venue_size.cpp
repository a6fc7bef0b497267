#include "features/tour_setup/presentation/step_venue_size.h"

#include "features/tour_setup/presentation/check_rows.h"
#include "features/tours/domain/venue_size.h"

StepVenueSize::StepVenueSize(const WizardPageSpec &spec)
    : WizardPage(spec, "Choose what size venues you want to play based on the number of people. This helps us filter "
                       "search results to find the most relevant spots for your tour.") {
    QStringList labels;
    for (const VenueSize &size : venueSizes) labels << size.label;
    column->addWidget(checkRows(labels, data.venueSizes, onChanged));
}
