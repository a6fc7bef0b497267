#pragma once
// "Find Venues" of a tour: by city, or by the artists who play such rooms. Research runs on when the section goes.
#include "core/state/scope.h"
#include "features/shared/widgets/expandable_section.h"

class VenueFinderSection : public ExpandableSection {
public:
    VenueFinderSection(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};
