#pragma once
// How the main venue list is sorted, and by what it is narrowed.
//     new VenueFilterPanel(scope, tourId, [this](const QStringList &countries) { return list.options(countries); });
#include "core/state/scope.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/multi_select_dropdown.h"
#include "features/venues/domain/venue_list.h"

#include <array>

class VenueFilterPanel : public QWidget {
public:
    using Options = std::function<VenueFilterOptions(const QStringList &selectedCountries)>;
    VenueFilterPanel(Scope &scope, const QString &tourId, Options options, QWidget *parent = nullptr);

protected:
    bool eventFilter(QObject *field, QEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    void show(const VenueFilters &now);
    void showOrder();
    void offer();

    const Options options; // asked before a list opens: one that is open stays as it is
    VenueFilters filters;
    CustomDropdown<VenueSortBy> *order;
    std::array<MultiSelectDropdown<QString> *, 5> fields{};
};
