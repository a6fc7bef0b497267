#include "local_service/sample_tours.h"

#include "local_service/sample_show.h"
#include "local_service/variety.h"
#include "local_service/venue_directory.h"

#include "core/values/date_time.h"

#include <QUuid>

namespace local_service {

namespace {

QString when(QDate day, QTime time = QTime(0, 0)) { return DateTime(day, time).toIso(); }

QString idOf(const QString &text) {
    return QUuid::createUuidV5(QUuid("6ba7b810-9dad-11d1-80b4-00c04fd430c8"), text).toString(QUuid::WithoutBraces);
}

struct Day {
    QDate date;
    QString activity;
    const ListedVenue *venue = nullptr; // of a show
    QString place;
    bool confirmed = false;
};

// A band likes rooms that are neither half empty nor out of reach. The second visit to a town is to another one.
const ListedVenue *roomIn(const Place &place, int visit) {
    const ListedVenue *room = &venuesIn(place).front();
    for (const auto &venue : venuesIn(place)) {
        if (venue.closed || venue.email.isEmpty() || venue.capacity < 150 || venue.capacity > 1500) continue;
        room = &venue;
        if (visit-- == 0) break;
    }
    return room;
}

QString activityOf(const TourSketch &sketch, int day, QDate date) {
    if (!sketch.weekdays.isEmpty()) return sketch.weekdays.contains(date.dayOfWeek()) ? "Show Day" : "Day Off";
    constexpr std::array rhythm{"Show Day", "Show Day",  "Travel Day", "Show Day",
                                "Show Day", "Promo Day", "Show Day",   "Day Off"};
    return rhythm[size_t(day) % rhythm.size()];
}

bool isConfirmed(const TourSketch &sketch, QDate date, QDate today, const Variety &vary) {
    if (sketch.progress != TourSketch::Booked) return false;
    const auto ahead = today.daysTo(date);
    return vary.between(0, 99, quint32(date.toJulianDay())) < (ahead <= 14 ? 100 : ahead <= 45 ? 80 : 45);
}

QList<Day> route(const TourSketch &sketch, QDate today) {
    const Variety vary(quint32(qHash(sketch.name, 0)));
    QList<Day> days;
    int shows = 0;
    for (int i = 0; i < sketch.days; ++i) {
        const QDate date = sketch.start.addDays(i);
        const auto *place = placeIn(sketch.towns[shows % sketch.towns.size()]);
        Day day{date, activityOf(sketch, i, date), nullptr, place->name(), false};
        if (day.activity == "Show Day") {
            day.venue = roomIn(*place, int(shows / sketch.towns.size()));
            day.confirmed = isConfirmed(sketch, date, today, vary);
            ++shows;
        }
        days << day;
    }
    return days;
}

QString summaryOf(const Day &day) {
    if (day.venue) return "Show at " + day.venue->name;
    const QString town = day.place.section(',', 0, 0);
    if (day.activity == "Travel Day") return "Drive to " + town;
    return day.activity == "Promo Day" ? "Radio session and in-store in " + town : "Rest day in " + town;
}

double feeOf(const ListedVenue &venue) { return std::max(400, venue.capacity * 4 / 50 * 50); }
QString feeText(QDate day) { return "Performance Fee " + day.toString("MMM d"); } // as the application writes it

Json planOf(const TourSketch &sketch, const QList<Day> &days, QDate made) {
    Json::List items;
    for (int i = 0; i < days.size(); ++i) {
        const auto &day = days[i];
        const bool priced = day.venue && day.confirmed;
        items << JsonObject{{"day", i + 1},
                            {"date", when(day.date)},
                            {"activity", day.activity},
                            {"venueName", day.venue ? day.venue->name : QString()},
                            {"locationName", day.place},
                            {"summary", summaryOf(day)},
                            {"confirmed", day.confirmed},
                            {"notes", nullptr},
                            {"agreedPrice", priced ? Json(feeOf(*day.venue)) : Json()},
                            {"taxes", priced ? Json(7.0) : Json()},
                            {"isTaxInclusive", false},
                            {"pricingDescription", priced ? Json(feeText(day.date)) : Json()},
                            {"publicDescription", nullptr}};
    }
    const QString rationale = "The route starts in " + sketch.towns.first() + " and follows the shortest drives to " +
                              sketch.towns.last() + ", with a rest day after every block of shows.";
    return JsonObject{{"rationale", rationale}, {"itinerary", items}, {"createdAt", when(made, QTime(10, 24))}};
}

Json venuesOf(const TourSketch &sketch, const QList<Day> &days, QDate today) {
    Json::List venues;
    QSet<QString> taken;
    for (const auto &day : days) {
        if (!day.venue || taken.contains(day.venue->id)) continue;
        taken.insert(day.venue->id);
        JsonObject venue = tourVenue(*day.venue);
        venue.set("contacted", sketch.progress == TourSketch::Booked);
        venue.set("availableDates", Json::List{when(day.date), when(day.date.addDays(1))});
        if (day.confirmed)
            venue.set("confirmedSchedule",
                      sampleShow({.act = sketch.act, .venue = day.venue, .date = day.date, .today = today}));
        venues << venue;
    }
    for (const auto &town : sketch.towns)
        for (const auto &other : venuesIn(*placeIn(town)).first(4))
            if (!taken.contains(other.id)) {
                taken.insert(other.id);
                venues << tourVenue(other);
            }
    for (const auto &other : venueDirectory()) {
        if (venues.size() >= sketch.savedVenues) break;
        if (!taken.contains(other.id)) venues << tourVenue(other);
    }
    return venues;
}

Json invoiceFor(const TourSketch &sketch, const Day &day, int number, QDate today) {
    const auto age = day.date.daysTo(today);
    const QString status = age > 7 ? "paid" : age > 0 ? "issued" : "not_issued";
    const double fee = feeOf(*day.venue);
    const QString initials = sketch.act->name.left(1) + sketch.act->name.section(' ', -1).left(1);
    return JsonObject{
        {"invoiceNumber",
         initials + '-' + QString::number(day.date.year()) + '-' + QString::number(number).rightJustified(3, '0')},
        {"invoiceDate", when(day.date)},
        {"dueDate", when(day.date.addDays(14))},
        {"fromName", sketch.act->name},
        {"fromAddress", "Kvarngatan 8, 118 47 Stockholm, Sweden"},
        {"fromEmail", "accounts@lindqvist-touring.example"},
        {"fromPhone", "+46 8 465 004 10"},
        {"toName", day.venue->name},
        {"toAddress", day.venue->street + ", " + day.venue->place->name()},
        {"toEmail", day.venue->email},
        {"items", Json::List{JsonObject{{"description", feeText(day.date)}, {"quantity", 1}, {"unitPrice", fee}},
                             JsonObject{{"description", "Backline transport"}, {"quantity", 1}, {"unitPrice", 120.0}}}},
        {"taxRate", 7.0},
        {"notes", "Thank you for having us."},
        {"paymentDetails", "IBAN SE00 0000 0000 0000 0000 0000, reference is the invoice number"},
        {"totalAmount", (fee + 120) + 7.0 / 100 * (fee + 120)},
        {"sent", status != "not_issued"},
        {"paid", status == "paid"},
        {"issuedStatus", status},
        {"timestamp", when(std::min(day.date, today), QTime(11, 5))},
        {"clientId", "id-" + day.venue->id},
        {"clientType", "venue"}};
}

Json contractFor(const TourSketch &sketch, const Day &day, QDate today) {
    const auto ahead = today.daysTo(day.date);
    const QString status = ahead < 12 ? "signed" : ahead < 30 ? "issued" : "not_issued";
    const QDate made = day.date.addDays(-75);
    const QString fee = QString::number(feeOf(*day.venue), 'f', 2);
    const QString content = "PERFORMANCE AGREEMENT\n\nThis agreement is made between " + sketch.act->name +
                            " (\"Artist\") and " + day.venue->name + ", " + day.venue->place->name() +
                            " (\"Purchaser\").\n\n1. Engagement. The Artist performs at the venue on " +
                            day.date.toString("d MMMM yyyy") +
                            " for a set of 75 minutes.\n\n2. Fee. The Purchaser pays " + fee +
                            " EUR plus tax within 14 days of the performance.\n\n3. Production. The Purchaser provides "
                            "sound, lights and an engineer "
                            "as listed in the technical rider, which is part of this agreement.\n\n4. Cancellation. "
                            "Either party may cancel in writing "
                            "up to 60 days before the performance.";
    return JsonObject{{"id", DateTime(made, QTime(9, 30)).instant().milliseconds() + day.date.day()},
                      {"documentName", "Performance Agreement, " + day.venue->name},
                      {"category", "Performance Agreements"},
                      {"createdAt", when(std::min(made, today), QTime(9, 30))},
                      {"content", content},
                      {"formData", JsonObject{{"ARTIST_NAME", sketch.act->name},
                                              {"VENUE_NAME", day.venue->name},
                                              {"PERFORMANCE_DATE", day.date.toString(Qt::ISODate)},
                                              {"FEE", fee}}},
                      {"clientId", "id-" + day.venue->id},
                      {"clientName", day.venue->name},
                      {"clientType", "venue"},
                      {"uploadedFilePath", nullptr},
                      {"fileUrl", nullptr},
                      {"isSigned", status == "signed"},
                      {"issuedStatus", status}};
}

Json pressRelease(const TourSketch &sketch, const Day *show, QDate made, const QString &status) {
    const QString town = show ? show->place.section(',', 0, 0) : sketch.towns.first();
    const QString title =
        show ? sketch.act->name + " play " + show->venue->name : sketch.act->name + " announce \"" + sketch.name + "\"";
    const QString content =
        title.toUpper() + "\n\n" + town.toUpper() + ", " + made.toString("d MMMM yyyy") + ". " + sketch.act->bio +
        "\n\n" +
        "\"These songs were written to be sung in rooms full of people,\" says the band.\n\nTickets are on sale now.";
    return JsonObject{{"id", DateTime(made, QTime(15, 0)).instant().milliseconds() + (show ? 1 : 0)},
                      {"title", title},
                      {"content", content},
                      {"createdAt", when(made, QTime(15, 0))},
                      {"issuedStatus", status},
                      {"clientId", show ? Json("id-" + show->venue->id) : Json()}};
}

Json outlets(const TourSketch &sketch) {
    Json::List all;
    for (const auto &town : sketch.towns.first(std::min<qsizetype>(3, sketch.towns.size()))) {
        const auto outlet = [&](const QString &name, const QString &type, const QString &about, const QString &editor,
                                bool contacted) {
            const QString host = QString(name).toLower().remove(' ') + ".example";
            all << JsonObject{{"name", name},
                              {"type", type},
                              {"description", about},
                              {"location", placeIn(town)->name()},
                              {"searchSource", placeIn(town)->name()},
                              {"contactFirstName", editor.section(' ', 0, 0)},
                              {"contactLastName", editor.section(' ', 1)},
                              {"email", "music@" + host},
                              {"contactStatus", contacted ? "contacted" : ""},
                              {"savedToCampaign", true}};
        };
        outlet(town + " Courier", "Newspaper", "Daily paper with a Friday arts section", "Helen Marsh", true);
        outlet("Radio " + town, "Radio Station", "Community radio, evening show for new music", "Amir Rahmani", false);
    }
    return all;
}

Json notesOf(const TourSketch &sketch) {
    const auto note = [&](const QString &title, const QString &content) {
        return Json(JsonObject{{"id", idOf(sketch.name + title)},
                               {"title", title},
                               {"content", content},
                               {"createdAt", when(sketch.start.addDays(-60), QTime(17, 40))}});
    };
    return Json::List{
        note("Hotels", "Two twins and one single. Late check-out on days off. No smoking floors."),
        note("Merch restock",
             "Order 60 shirts (S 10, M 25, L 20, XL 5) and 40 records two weeks before the first show."),
        note("Tour Public Description", sketch.act->name + " on the road: " + sketch.towns.join(", ") + ".")};
}

Json remindersOf(const TourSketch &sketch, QDate today) {
    const auto reminder = [&](const QString &text, QDate day, int hour) {
        return Json(JsonObject{{"id", idOf(sketch.name + text)},
                               {"text", text},
                               {"dateTime", when(day, QTime(hour, 0))},
                               {"isCompleted", day < today}});
    };
    return Json::List{reminder("Send the technical rider to all venues", sketch.start.addDays(-28), 10),
                      reminder("Pick up the van", sketch.start.addDays(-1), 9),
                      reminder("Settle the expenses with the crew", sketch.start.addDays(sketch.days + 3), 12)};
}

void setDates(JsonObject &tour, const TourSketch &sketch) {
    Json::List selected;
    for (int i = 0; i < sketch.days; ++i)
        if (const QDate day = sketch.start.addDays(i); sketch.weekdays.contains(day.dayOfWeek())) selected << when(day);
    tour.set("startDate", when(sketch.start));
    tour.set("endDate", when(sketch.start.addDays(sketch.days - 1)));
    tour.set("selectedDates", selected);
    tour.set("selectionMode", sketch.weekdays.isEmpty() ? "range" : "rule");
    tour.set("ruleDays", Json::List(sketch.weekdays.begin(), sketch.weekdays.end()));
    tour.set("ruleFrequency", 1);
}

} // namespace

const QList<Act> &sampleActs() {
    static const QList<Act> all{
        {"b7c1f0a2-3f4e-4a51-9d0e-6f2f8c1f7a01",
         "Glass Harbour",
         "Indie Folk",
         "Glass Harbour are five friends from Gothenburg who write songs about ferries, first snow and the long way "
         "home. Their second album "
         "\"Northern Lights\" was recorded live in a boat shed.",
         "blue",
         "glass-harbour.png",
         {"Ingrid Solberg: vocals, acoustic guitar", "Anton Ek: electric guitar", "Lovisa Ahlgren: violin, keys",
          "Rasmus Holt: bass", "Per Wikström: drums"},
         {"Ferry Lights", "First Snow", "The Long Way Home", "Salt on the Window", "Harbour Master", "Little Compass",
          "Borrowed Coat", "Northern Lights", "Quiet Engines", "Paper Maps", "Lanterns", "Undertow",
          "What the River Keeps"}},
        {"b7c1f0a2-3f4e-4a51-9d0e-6f2f8c1f7a02",
         "Juno Vale",
         "Electronic Pop",
         "Juno Vale builds wide-screen pop from a sampler, a voice and the noises of her street in Leeds. Her single "
         "\"Neon Garden\" reached the "
         "play-lists of four national stations.",
         "purple",
         "juno-vale.png",
         {"Juno Vale: vocals, sampler", "Theo Park: drums, pads"},
         {"Neon Garden", "Street Level", "Afterglow", "Two Trains", "Satellite Heart", "Glass Ceiling", "Echo Park",
          "Warm Static", "Tomorrow's Weather"}},
        {"b7c1f0a2-3f4e-4a51-9d0e-6f2f8c1f7a03",
         "Marrow & Pine",
         "Americana",
         "Two voices around one microphone: Ruth Marrow and Caleb Pine met at a song circle in Asheville and have been "
         "on the road since.",
         "green",
         "marrow-and-pine.png",
         {"Ruth Marrow: vocals, banjo", "Caleb Pine: vocals, guitar"},
         {"Blue Ridge", "Kitchen Light", "One More Mile", "Cedar Smoke", "My Father's Radio", "County Line", "Sparrow",
          "Slow Creek", "Amen for the Road"}},
        {"b7c1f0a2-3f4e-4a51-9d0e-6f2f8c1f7a04",
         "Tomás Herrera",
         "Singer-Songwriter",
         "Tomás Herrera sings in two languages about the coast where he grew up, with a nylon-string guitar and a band "
         "that knows when to be silent.",
         "orange",
         "tomas-herrera.png",
         {"Tomás Herrera: vocals, guitar", "Inés Duarte: cello", "Manuel Soto: percussion"},
         {"Canción del Sur", "La Orilla", "Two Shores", "Sal y Viento", "Ventana", "The Lighthouse Keeper", "Agosto",
          "Pequeña Luz"}},
    };
    return all;
}

JsonObject sampleTour(const TourSketch &sketch, QDate today) {
    const bool idea = sketch.progress == TourSketch::Idea;
    const auto days = idea ? QList<Day>() : route(sketch, today);
    const QDate made = std::min(sketch.start.addDays(-110), today.addDays(-2));
    JsonObject tour{{"id", "tour_" + QString::number(DateTime(made, QTime(9, 12)).instant().milliseconds() +
                                                     qint64(qHash(sketch.name, 0) % 100'000))},
                    {"name", sketch.name},
                    {"artist", sketch.act->name},
                    {"artistId", sketch.act->id},
                    {"tourManager", sketch.manager},
                    {"bookingAgent", sketch.agent}};
    setDates(tour, sketch);
    Json::List invoices, contracts, releases;
    if (sketch.progress == TourSketch::Booked) releases << pressRelease(sketch, nullptr, made.addDays(20), "issued");
    for (const auto &day : days) {
        if (!day.confirmed) continue;
        if (day.date < today.addDays(10)) invoices << invoiceFor(sketch, day, int(invoices.size()) + 1, today);
        contracts << contractFor(sketch, day, today);
        if (releases.size() == 1)
            releases.prepend(pressRelease(sketch, &day, made.addDays(30), "not_issued")); // newest first
    }
    const auto add = [&tour](const char *key, Json value) { tour.set(key, std::move(value)); };
    add("color", sketch.colour);
    add("artistImageUrl", "");
    add("artistGenre", sketch.act->genre);
    add("artistBio", sketch.act->bio);
    add("mediaContactName", "Mara Lindqvist");
    add("mediaContactAddress", "Kvarngatan 8, 118 47 Stockholm, Sweden");
    add("mediaContactEmail", "press@lindqvist-touring.example");
    add("mediaContactPhone", "+46 8 465 004 11");
    add("mediaContactWebsite", "https://lindqvist-touring.example");
    add("startCity", idea ? QString() : placeIn(sketch.towns.first())->name());
    add("endCity", idea ? QString() : placeIn(sketch.towns.last())->name());
    add("ownerId", "");
    add("primaryArtistSlugs", Json::List());
    add("similarArtistSlugs", Json::List());
    add("savedVenues", idea ? Json(Json::List()) : venuesOf(sketch, days, today));
    add("discovered_venues", Json::List());
    add("notes", idea ? Json(Json::List()) : notesOf(sketch));
    add("reminders", idea ? Json(Json::List()) : remindersOf(sketch, today));
    add("saved_media", sketch.progress == TourSketch::Booked ? outlets(sketch) : Json(Json::List()));
    add("saved_press_releases", releases);
    add("invoices", invoices);
    add("documents", contracts);
    add("tourPlan", idea ? Json::List() : Json::List{planOf(sketch, days, made.addDays(3))});
    add("isSummary", false);
    add("createdAt", when(made, QTime(9, 12)));
    return tour;
}

QList<JsonObject> manySampleTours(SampleSize size, QDate today) {
    const QStringList seasons{"Winter", "Spring", "Summer", "Autumn"},
        kinds{"Club Tour", "Weekenders", "Festivals", "Theatre Run", "Album Release"};
    QList<JsonObject> tours;
    for (int i = 0; i < size.tours; ++i) {
        const Variety vary(quint32(i), 77);
        const QDate start = today.addDays(vary.between(-1500, 300, 1));
        QStringList towns;
        for (int first = vary.between(0, int(places().size()) - 12, 2), n = 0; n < 10; ++n)
            towns << places()[first + n].name();
        tours << sampleTour({.name = seasons[start.month() % 12 / 3] + ' ' + kinds[i % kinds.size()] + ' ' +
                                     QString::number(start.year()) + " (" + QString::number(i + 1) + ')',
                             .act = &sampleActs()[i % sampleActs().size()],
                             .start = start,
                             .days = vary.between(5, 30, 3),
                             .towns = towns,
                             .colour = vary.of({"none", "red", "blue", "green", "yellow", "purple", "orange"}, 4),
                             .manager = "Jonas Weber",
                             .agent = "Mara Lindqvist",
                             .savedVenues = i < size.largeTours ? size.venuesOfLargeTour : 0,
                             .weekdays = {}},
                            today);
    }
    return tours;
}

} // namespace local_service
