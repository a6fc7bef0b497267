#pragma once
// Which types of venues the research of a tour keeps. Those that are known in the countries of the venue list's filter
// are offered.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/shared/widgets/custom_dropdown.h"

class KeyedFlow;

class VenueTypeSelectionSection : public Card {
public:
    VenueTypeSelectionSection(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    QWidget *makeChoice();
    QWidget *makeChip(const QString &type);
    Task<> loadVenueTypes(QStringList countries);
    void choose(const QString &type, bool isChosen);
    void showChoice();

    Scope &scope;
    const QString tourId;
    std::optional<QStringList> countries; // of the latest lookup
    int latestLookup = 0;
    bool isLoading = false;
    QStringList offered;

    QWidget *const spinner, *const nothing;
    CustomDropdown<QString> *const adder;
    QWidget *const chosen;
    KeyedFlow *const chips; // by type
};
