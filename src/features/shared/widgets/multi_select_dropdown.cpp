#include "features/shared/widgets/multi_select_dropdown.h"

QString MultiSelectSummary::text() const {
    if (chosen == 0) return nothing;
    if (chosen == 1) return only;
    if (chosen == all) return everything;
    return QString::number(chosen) + " " + noun;
}
