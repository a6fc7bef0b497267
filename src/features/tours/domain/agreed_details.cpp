#include "features/tours/domain/agreed_details.h"

#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

const QString agreed = "confirmed", open = "draft", reopenedKey = "isReopened";

Json detailsOf(const Json &show) {
    JsonObject details;
    for (const QStringView key :
         {u"doorsTime", u"supportTime", u"headlinerTime", u"loadInTime", u"soundcheckTime", u"curfewTime",
          u"venueContactName", u"venueContactPhone", u"productionContactName", u"productionContactPhone",
          u"parkingInfo", u"technicalNotes", u"activeAdvanceTemplate", u"advanceData"})
        details.set(key.toString(), show[key]);
    return details;
}

Json agreementOf(const Json &show) { return JsonObject{{"status", show[u"status"]}, {"details", detailsOf(show)}}; }

bool hasReopenedShow(const Venue &venue) { return venue.confirmedSchedule && isReopened(*venue.confirmedSchedule); }

} // namespace

void reopenIfChanged(ShowSchedule &show, const ShowSchedule &before) {
    if (show.status != agreed || before.status != agreed) return;
    if (sameContent(detailsOf(show.toMap()), detailsOf(before.toMap()))) return;
    show.status = open;
    show.isReopened = true;
}

Json reopenIfChanged(const Sides &show, Json joined) {
    if (joined[u"status"] != Json(agreed)) return joined;
    const Json details = detailsOf(joined);
    const Sides agreement = show.each(&agreementOf);
    const bool isAsAgreed = (!changedByMe(agreement) || sameContent(detailsOf(show.mine), details)) &&
                            (!changedByThem(agreement) || sameContent(detailsOf(show.theirs), details));
    if (isAsAgreed) return joined;
    JsonObject reopened = joined.map();
    reopened.set("status", open);
    reopened.set(reopenedKey, true);
    return reopened;
}

bool isReopened(const ShowSchedule &show) { return show.isReopened.value_or(false) && show.status == open; }

QStringList reopenedShows(const Tour &before, const Tour &now) {
    QStringList known, names;
    for (const auto &venue : before.savedVenues)
        if (hasReopenedShow(*venue)) known << venue->key();
    for (const auto &venue : now.savedVenues)
        if (hasReopenedShow(*venue) && !known.contains(venue->key())) names << venue->venueName;
    return names;
}
