#include "features/settings/providers/date_format_provider.h"

#include "features/settings/providers/settings_notifier.h"

DateFormat chosenDateFormat(Ref &ref) { return DateFormat(ref.watch(settingsProvider).value().dateFormat); }
DateFormat chosenDateTimeFormat(Ref &ref) { return ref.watch(dateFormatProvider).withTime(); }
