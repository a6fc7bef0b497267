#pragma once
// How dates are written: as the user chose in the settings.
#include "core/state/scope.h"
#include "core/utils/date_format.h"

DateFormat chosenDateFormat(Ref &ref);
inline constexpr Derived<DateFormat> dateFormatProvider{&chosenDateFormat};
DateFormat chosenDateTimeFormat(Ref &ref);
inline constexpr Derived<DateFormat> dateTimeFormatProvider{&chosenDateTimeFormat};
inline constexpr Derived<DateFormat> monthYearFormatProvider{[](Ref &) { return DateFormat("MMM yyyy"); }};
