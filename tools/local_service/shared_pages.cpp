// What a tour's public site shows to whoever follows a shared link.
#include "local_service/handlers.h"
#include "local_service/web/web_page.h"

#include "core/utils/date_format.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/domain/tour_note.h"

#include <QRegularExpression>

namespace local_service {

namespace {

// "1a2b3c", as the code for embedding chooses it.
QString colorIn(const Request &request, const char *key, const QString &otherwise) {
    const QString color = request.query(key);
    return QRegularExpression("^[0-9a-fA-F]{3,8}$").match(color).hasMatch() ? '#' + color : otherwise;
}

QString paragraph(const QString &text) {
    return text.isEmpty() ? text : "<p>" + escaped(text).replace('\n', "<br>") + "</p>";
}

QString rowOf(const ItineraryItem &day) {
    return "<li><time>" + DateFormat("EEE, MMM d, yyyy")(day.date) + "</time><b>" + escaped(day.venueName) + "</b> " +
           escaped(day.locationName) + paragraph(day.publicDescription.value_or(QString())) + "</li>";
}

Reply pageOf(const Request &request, const Tour &tour, const ItineraryDays &shows) {
    const auto text = noteTitled(tour.notes, publicDescriptionTitle);
    QString rows;
    for (const auto &day : shows) rows += rowOf(*day);
    return webPage(
        "<!doctype html><html lang=\"en\"><head><meta name=\"viewport\" content=\"width=device-width\"><title>" +
        escaped(tour.artist + " – " + tour.name) + "</title><style>body{font:16px/1.5 sans-serif;max-width:" +
        "40em;margin:2em auto;padding:0 1em;background:" + colorIn(request, "bg", "#fff") +
        ";color:" + colorIn(request, "text", "#222") + "}h1{color:" + colorIn(request, "artist", "inherit") +
        "}time{display:block;color:" + colorIn(request, "accent", "#0a7d55") +
        "}ul{list-style:none;padding:0}li{margin:1em 0}</style></head><body><h1>" + escaped(tour.artist) + "</h1><h2>" +
        escaped(tour.name) + "</h2>" + paragraph(text ? text->content : QString()) +
        (rows.isEmpty() ? "<p>Dates will be announced soon.</p>" : "<ul>" + rows + "</ul>") + "</body></html>");
}

} // namespace

// All shows, or those of one date.
Reply showSharedPage(Call &call) {
    const auto *stored = call.state.tour(call.request.query("tour_id"));
    if (!stored) return noSuchPage();
    const Tour tour = Tour::fromMap(stored->document);
    const QDate only = QDate::fromString(call.request.query("show_date"), Qt::ISODate);
    ItineraryDays shows = itineraryOf(tour);
    shows.removeIf(
        [only](const auto &day) { return !isConfirmedShow(*day) || (only.isValid() && day->date.date() != only); });
    return pageOf(call.request, tour, shows);
}

} // namespace local_service
