#include "features/tours/domain/advance_answers.h"

#include "core/log/debug_print.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_names.h"

namespace {

QString tokenOf(const Venue &venue) {
    return venue.confirmedSchedule ? venue.confirmedSchedule->advanceToken.value_or(QString()) : QString();
}

QString nameAndTown(const Venue &venue) { return nameAndPlace(venue.venueName, venue.location); }

class Found {
public:
    explicit Found(const Records<Venue> &venues) {
        for (auto venue = venues.rbegin(); venue != venues.rend(); ++venue) { // the first of each wins
            byKey.insert((*venue)->key(), *venue);
            byToken.insert(tokenOf(**venue), *venue);
            byName.insert(nameAndTown(**venue), *venue);
        }
        byToken.remove(QString());
    }
    Shared<Venue> operator()(const Venue &venue) const {
        if (const auto same = byKey.value(venue.key())) return same;
        if (const auto same = byToken.value(tokenOf(venue))) return same;
        return byName.value(nameAndTown(venue));
    }

private:
    QHash<QString, Shared<Venue>> byKey, byToken, byName;
};

bool hasAnswers(const ShowSchedule &show) {
    return show.status == "venue_submitted" || show.status == "confirmed" ||
           !show.venueSubmission.value_or(JsonObject()).isEmpty();
}

} // namespace

Records<Venue> withAnswersOf(Records<Venue> local, const Records<Venue> &cloud) {
    const Found find(cloud);
    for (auto &venue : local) {
        if (!venue->confirmedSchedule) continue;
        const auto theirs = find(*venue);
        if (!theirs || !theirs->confirmedSchedule || !hasAnswers(*theirs->confirmedSchedule)) continue;
        const ShowSchedule &answered = *theirs->confirmedSchedule;
        ShowSchedule show = *venue->confirmedSchedule;
        if (answered.venueSubmission) show.venueSubmission = answered.venueSubmission;
        if (!answered.status.isEmpty()) show.status = answered.status;
        reopenIfChanged(show, answered);
        if (show == *venue->confirmedSchedule) continue;
        debugPrint(QStringLiteral("[SYNC] Preserving venue status (%1) & submission for %2 from cloud.")
                       .arg(answered.status, venue->venueName));
        Venue changed = *venue;
        changed.confirmedSchedule = shared(std::move(show));
        venue = shared(std::move(changed));
    }
    return local;
}
