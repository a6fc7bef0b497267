// The form in which a venue fills in the details of a show. Its link comes by e-mail.
#include "local_service/handlers.h"
#include "local_service/web/web_page.h"

#include "features/shows/domain/advance.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

#include <QUrlQuery>

namespace local_service {

namespace {

Shared<Venue> venueOf(Call &call) {
    const auto *stored = call.state.tour(call.request.query("tour_id"));
    const QString token = call.request.query("token");
    if (!stored || token.isEmpty()) return nullptr;
    for (const auto &venue : Tour::fromMap(stored->document).savedVenues)
        if (venue->confirmedSchedule && venue->confirmedSchedule->advanceToken == token) return venue;
    return nullptr;
}

QString inputFor(const AdvanceField &field, const QString &value) {
    const QString name = " name=\"" + escaped(field.id) + "\"";
    const QString input = field.type == "multiline"
                              ? "<textarea rows=\"4\"" + name + ">" + escaped(value) + "</textarea>"
                              : "<input" + name + " value=\"" + escaped(value) + "\">";
    return "<label>" + escaped(field.label) + input + "</label>";
}

} // namespace

Reply showAdvanceForm(Call &call) {
    const auto venue = venueOf(call);
    if (!venue) return noSuchPage();
    const ShowSchedule &show = *venue->confirmedSchedule;
    const JsonObject answers = show.venueSubmission.value_or(JsonObject());
    QString fields;
    for (const auto &section : advanceForm(show).sections) {
        fields += "<h2>" + escaped(section->title) + "</h2>";
        for (const auto &field : section->fields)
            fields += inputFor(*field, answers[field->id].toString(advanceValue(show, field->id)));
    }
    return pageWith("Details of the show at " + venue->venueName,
                    "<form method=\"post\">" + fields + "<button>Send</button></form>");
}

Reply takeAdvanceForm(Call &call) {
    JsonObject answers;
    const QUrlQuery form(QString::fromLatin1(QByteArray(call.request.body).replace('+', "%20")));
    for (const auto &[key, value] : form.queryItems(QUrl::FullyDecoded)) answers.set(key, value);
    if (!call.state.submitAdvance(call.request.query("tour_id"), call.request.query("token"), answers))
        return noSuchPage();
    return pageWith("Thank you", "<p>Your answers are on their way. You can change them here at any time.</p>");
}

} // namespace local_service
