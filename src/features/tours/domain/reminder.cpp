#include "features/tours/domain/reminder.h"

#include "core/values/fields.h"

namespace {

const Fields<Reminder> fields{
    {"id", &Reminder::id, as::text},
    {"text", &Reminder::text, as::text},
    {"dateTime", &Reminder::dateTime, as::date},
    {"isCompleted", &Reminder::isCompleted, as::flag},
};

} // namespace

Reminder Reminder::fromMap(const Json &map) { return fields.read(map); }
JsonObject Reminder::toMap() const { return fields.write(*this); }
