// The other gig site: one page for each venue.
#include "local_service/variety.h"
#include "local_service/web/gig_dates.h"
#include "local_service/web/web_page.h"

namespace local_service {

namespace {

// It knows some of the gigs, and one that the first site doesn't.
QList<QDate> datesOf(const ListedVenue &venue, QDate today) {
    QList<QDate> dates;
    for (const Gig &gig : gigsAt(venue, today))
        if (gig.date.day() % 3) dates << gig.date;
    dates << today.addDays(Variety(venue.id.toUInt()).between(5, 150, 40));
    return dates;
}

QString data(const QList<QDate> &dates, bool isScript) {
    Json::List events;
    for (const QDate date : dates) {
        const QString start = date.toString(Qt::ISODate) + "T20:00:00";
        events << (isScript
                       ? JsonObject{{"datetime", start}, {"isPast", false}}
                       : JsonObject{{"@context", "http://schema.org"}, {"@type", "MusicEvent"}, {"startDate", start}});
    }
    return isScript
               ? "<script>window.__data = " + QString::fromUtf8(Json(JsonObject{{"upcomingEvents", events}}).toUtf8()) +
                     ";\nrun(function(){});</script>"
               : "<script type=\"application/ld+json\">" + QString::fromUtf8(Json(events).toUtf8()) + "</script>";
}

} // namespace

Reply visitSecondGigSite(const SiteVisit &visit) {
    const QStringList parts = visit.path().split('/', Qt::SkipEmptyParts);
    const ListedVenue *venue = parts.value(0) == "v" ? venueWithId(parts.value(1).section('-', 0, 0)) : nullptr;
    if (!venue) return noSuchPage();
    const bool isScript = venue->id.toInt() % 2;
    return webPage("<!doctype html><html><head><title>" + escaped(venue->name) + "</title>" +
                   data(datesOf(*venue, visit.today), isScript) + "</head><body><h1>" + escaped(venue->name) +
                   "</h1><div id=root></div></body></html>");
}

} // namespace local_service
