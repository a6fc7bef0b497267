#include "local_service/model_manners.h"

#include "local_service/ai_answers.h"
#include "local_service/places.h"
#include "local_service/variety.h"

namespace local_service {

namespace {

// "Leeds" for "Leeds, England, United Kingdom", where no other town has that name.
QString shortTown(const QString &location) {
    const QString town = location.section(',', 0, 0);
    return std::ranges::count(places(), town, &Place::city) == 1 ? town : location;
}

QString otherName(QString name) { // "Granary, The"
    name.replace(u'’', u'\'');
    return name.startsWith("The ") ? name.mid(4) + ", The" : name;
}

Json dayAsWritten(const Json &day, const Variety &vary) {
    JsonObject written = day.map();
    if (vary.between(0, 1, 1)) written.set("day", day[u"day"].text());
    if (vary.between(0, 1, 2)) written.set("locationName", shortTown(day[u"locationName"].toString()));
    if (vary.between(0, 1, 3)) written.set("venueName", otherName(day[u"venueName"].toString()));
    if (vary.between(0, 1, 4) && day[u"venueName"] == Json("")) written.set("venueName", "N/A");
    return written;
}

// Whom a band should write to: an address in the model's own writing, now and then one venue less, or the bare list.
Json contactsAsWritten(const Json &json, const Variety &vary) {
    Json::List written;
    for (const Json &venue : json[u"venues"].list()) {
        JsonObject contact = venue.map();
        const QString address = venue[u"email"].toString();
        switch (address.contains('@') ? vary.between(0, 9, 20 + quint32(written.size())) : 0) {
        case 1:
            contact.set("email", address.left(1).toUpper() + address.mid(1));
            break;
        case 2:
            contact.set("email", "mailto:" + address);
            break;
        case 3:
            contact.set("email", '<' + address + '>');
        }
        written << contact;
    }
    if (written.size() > 1 && vary.between(0, 4, 8) == 0) written.removeAt(vary.between(0, int(written.size()) - 1, 9));
    return vary.between(0, 4, 10) == 0 ? Json(written) : Json(JsonObject{{"venues", written}});
}

QString jsonAsWritten(const Json &json, const Variety &vary) {
    Json told = json;
    if (const Json &days = json[u"itinerary"]; days.isList()) {
        Json::List written;
        for (const Json &day : days.list()) written << dayAsWritten(day, vary);
        JsonObject plan = json.map();
        plan.set("itinerary", written);
        told = plan;
    }
    if (const Json::List venues = json[u"venues"].list(); venues.value(0)[u"email"].isText())
        told = contactsAsWritten(json, vary);
    QString text = QString::fromUtf8(told.toUtf8());
    if (vary.between(0, 1, 5)) text.insert(text.size() - 1, ",\n");
    if (vary.between(0, 1, 6)) text.insert(1, " // as you asked\n");
    return text;
}

} // namespace

QString asModelsWrite(const QString &answer, const QString &prompt) {
    const auto json = Json::parse(answer.section("```json", 1).section("```", 0, 0));
    if (!json) return answer; // a text
    const Variety vary(quint32(qHash(prompt, 0)));
    QString text = jsonAsWritten(*json, vary);
    switch (vary.between(1, 4, 7)) {
    case 1:
        return text;
    case 2:
        return "Here is the JSON that you asked for [1]:\n\n" + text + "\n\n[1] {\"N/A\"} means that I found nothing.";
    case 3:
        return "```\n" + text + "\n```\n\n**Note:** Please check {each value} before you rely on it.";
    default:
        return "```json\n" + text + "\n```";
    }
}

} // namespace local_service
