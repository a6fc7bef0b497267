#include "local_service/handlers.h"

#include "core/values/ids.h"

namespace local_service {

namespace {

// Whose workspace the request is about: the account it names, else the one that signed it.
qint64 workspaceOf(const Call &call, const QString &key) {
    const qint64 named = call.request.query(key).toLongLong();
    return named ? named : call.user->id;
}

// PHP tells no empty object from an empty list, and no 3.0 from 3.
Json asKept(const Json &value) {
    if (value.isMap()) {
        JsonObject map;
        for (const auto &[key, member] : value.map()) map.set(key, asKept(member));
        return map.isEmpty() ? Json(Json::List()) : Json(map);
    }
    if (value.isList()) {
        Json::List list;
        for (const Json &element : value.list()) list << asKept(element);
        return list;
    }
    const bool isWhole = value.isNumber() && value.toReal() == double(qint64(value.toReal()));
    return isWhole ? Json(qint64(value.toReal())) : value;
}

QString venueKey(const Json &venue) {
    const auto either = [&](QStringView key, QStringView otherwise) {
        const Json &given = venue[key];
        return (given.isNull() ? venue[otherwise] : given).toString();
    };
    const QString id = either(u"venueId", u"venue_id");
    return id.isEmpty() ? either(u"venueName", u"venue_name") + '-' + venue[u"location"].toString() : "id-" + id;
}

} // namespace

Reply storeTour(Call &call) {
    const Json sent = call.request.json();
    const QString id = sent[u"id"].toString();
    if (!safePathPart(id)) return refusal(400, "invalid_tour", "A tour needs an id that can name a file.");
    JsonObject document = asKept(sent).map();
    call.state.uploading(call.request.header("Authorization"), document);
    if (auto *stored = call.state.tour(id)) {
        if (!call.state.mayChange(call.user->id, *stored)) return forbidden();
        document.set("ownerId", QString::number(stored->owner));
        stored->document = document;
    } else {
        const qint64 owner = workspaceOf(call, "account_id");
        if (!call.state.mayCreateTours(call.user->id, owner)) return forbidden();
        call.state.addTour(owner, document);
        if (auto *access = call.state.access(owner, call.user->id)) access->tours << id;
    }
    return JsonObject{{"success", true}, {"id", id}};
}

Reply readTour(Call &call) {
    const auto *tour = call.state.tour(call.part(0));
    if (!tour) return notFound("tour");
    if (!call.state.mayRead(call.user->id, *tour)) return forbidden();
    JsonObject document = tour->document;
    call.state.reading(call.request.header("Authorization"), document);
    return document;
}

Reply deleteTour(Call &call) {
    const QString id = call.part(0);
    const auto *tour = call.state.tour(id);
    if (!tour) return notFound("tour");
    if (!call.state.mayChange(call.user->id, *tour)) return forbidden();
    call.state.tours.removeIf([&](const StoredTour &other) { return other.id == id; });
    for (auto &access : call.state.guests) access.tours.removeAll(id);
    return JsonObject{{"success", true}};
}

Reply checkTourName(Call &call) {
    const QString name = call.request.query("name").simplified();
    const qint64 owner = workspaceOf(call, "account_id");
    const bool exists = std::any_of(call.state.tours.cbegin(), call.state.tours.cend(), [&](const StoredTour &tour) {
        return tour.owner == owner &&
               tour.document[u"name"].toString().simplified().compare(name, Qt::CaseInsensitive) == 0;
    });
    return JsonObject{{"exists", exists}};
}

Reply deleteSavedVenue(Call &call) {
    auto *tour = call.state.tour(call.part(0));
    if (!tour) return notFound("tour");
    if (!call.state.mayChange(call.user->id, *tour)) return forbidden();
    auto venues = tour->document[u"savedVenues"].list();
    const auto removed = venues.removeIf([&](const Json &venue) { return venueKey(venue) == call.part(1); });
    if (removed == 0) return notFound("venue");
    tour->document.set("savedVenues", venues);
    return JsonObject{{"success", true}};
}

Reply storeGigRows(Call &call) {
    const Json sent = call.request.json();
    if (!call.state.tour(call.part(0))) return notFound("tour");
    call.state.gigRows.insert(sent[u"artist"].toString(), sent[u"rows"]);
    return JsonObject{{"success", true}, {"stored", sent[u"rows"].list().size()}};
}

} // namespace local_service
