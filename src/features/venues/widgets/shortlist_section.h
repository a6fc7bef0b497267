#pragma once
// "Your shortlist": the saved venues of a tour. Each is a card that is built when it comes into sight.
#include "core/state/scope.h"
#include "features/shared/widgets/expandable_section.h"

class ShortlistSection : public ExpandableSection {
public:
    // findVenues: the user wants to choose from those that research has found.
    ShortlistSection(Scope &scope, const QString &tourId, std::function<void()> findVenues,
                     ExpandableSectionController *controller = nullptr, QWidget *parent = nullptr);
};
