#pragma once
// The advance: what is agreed with the venue before the show. Its form asks for the standard fields of a show, or for those
// of a template that the user has picked; the venue answers the same form on the web.
#include "features/settings/domain/advance_template.h"
#include "features/tours/domain/show_schedule.h"

enum class AdvanceState { Draft, Asked, Answered, Agreed };
constexpr auto namesOf(AdvanceState) { return std::array{"draft", "pending_venue", "venue_submitted", "confirmed"}; }
AdvanceState advanceState(const ShowSchedule &show);
void setAdvanceState(ShowSchedule &show, AdvanceState state);

AdvanceTemplate advanceForm(const ShowSchedule &show); // with all times unless the template asks for some

// A field with the id of a standard one is that, also in a template: other documents show its value.
QString advanceValue(const ShowSchedule &show, const QString &fieldId);
void setAdvanceValue(ShowSchedule &show, const QString &fieldId, const QString &text);

// None: the standard fields. What was entered for other fields than these goes then.
void chooseAdvanceTemplate(ShowSchedule &show, const Shared<AdvanceTemplate> &chosen);
QStringList lostWithTemplate(const ShowSchedule &show); // what such fields are called

QTime timeIn(const QString &text); // "15:00", "3 pm"; invalid when it tells none

struct AdvanceAnswer {
    QString id, label, mine, theirs; // id: of the field
    bool isAskedFor = true;          // else the form has changed since, and no field can take it
    bool isTaken() const;            // both say the same
    bool operator==(const AdvanceAnswer &) const = default;
};
QList<AdvanceAnswer> advanceAnswers(const ShowSchedule &show); // in the order of the form
QList<AdvanceAnswer> openAnswers(const ShowSchedule &show);    // those that differ and can be accepted
