#include "local_service/sample_accounts.h"

#include "local_service/mail_message.h"
#include "local_service/sample_tours.h"

#include "core/values/date_time.h"

namespace local_service {

namespace {

Json artist(const Act &act, const QString &address) {
    return JsonObject{
        {"id", act.id},   {"name", act.name},    {"genre", act.genre}, {"imageUrl", address + "/artists/" + act.image},
        {"bio", act.bio}, {"color", act.colour}, {"isArchived", false}};
}

JsonObject settings(const Json::List &artists, bool books) {
    return {{"emailProvider", nullptr},
            {"dateFormat", "MMM d, yyyy"},
            {"notificationsEnabled", true},
            {"isArtistBooking", books},
            {"themeMode", "light"},
            {"fuelPrice", 1.72},
            {"vehicleType", "Tour Bus/Van"},
            {"onboardingCompleted", true},
            {"artists", artists},
            {"advanceTemplates", Json::List()},
            {"defaultTourSortOrder", "tourDate"},
            {"defaultItineraryView", "calendar"}};
}

// Tests start many services: each tour is made once.
const JsonObject &madeTour(const TourSketch &sketch, QDate today) {
    static std::map<std::pair<QString, QDate>, JsonObject> made;
    auto &tour = made[{sketch.name, today}];
    if (tour.isEmpty()) tour = sampleTour(sketch, today);
    return tour;
}

QString addTour(State &state, qint64 owner, const TourSketch &sketch, QDate today, const QString &address) {
    JsonObject tour = madeTour(sketch, today);
    tour.set("artistImageUrl", address + "/artists/" + sketch.act->image);
    return state.addTour(owner, tour).id;
}

// The booking of each show: an inquiry, an answer, and sometimes a question that still waits.
void addConversations(State &state, const QString &tourId, const Account &owner) {
    const auto &tour = state.tour(tourId)->document;
    const qint64 now = Instant::now().milliseconds();
    for (const auto &venue : tour[u"savedVenues"].list()) {
        const auto date = DateTime::parse(venue[u"confirmedSchedule"][u"date"].toString());
        if (!date) continue;
        const QString artist = tour[u"artist"].toString(), name = venue[u"venueName"].toString(),
                      day = date->date().toString("d MMMM");
        const QString first = venue[u"contactFirstName"].toString(), address = venue[u"contactEmail"].toString();
        const QString thread = "thread-" + venue[u"venueId"].toString();
        Mail last;
        const auto write = [&](bool fromVenue, int daysBefore, const QStringList &paragraphs) {
            Mail mail;
            mail.id = thread + '-' + QString::number(daysBefore);
            mail.thread = thread;
            mail.from = fromVenue ? first + ' ' + venue[u"contactLastName"].toString() + " <" + address + '>'
                                  : owner.displayName + " <" + owner.email + '>';
            mail.to = fromVenue ? owner.email : address;
            mail.subject = (fromVenue ? "Re: " : "") + artist + " at " + name + ", " + day;
            mail.sentAt = date->addDays(-daysBefore).instant().milliseconds() + 39'600'000;
            if (mail.sentAt > now) return;
            mail.html = asHtml(paragraphs).toUtf8();
            if (fromVenue) writeAnswer(mail, paragraphs, last);
            state.mails << mail;
            last = mail;
        };
        write(false, 120,
              {"Hi " + first + ",",
               artist + " are on tour in your region and " + day + " is still free. Would that work at " + name +
                   "? They usually draw 250 to 400 people.",
               "Best,\n" + owner.displayName});
        write(true, 117,
              {"Hello " + owner.displayName.section(' ', 0, 0) + ",",
               "we'd love to have them. " + day + " is held for you. Can you send the technical rider?", first});
        if (date->date().day() % 3 == 0)
            write(true, 30,
                  {"One more thing: does the band need a place to stay? We have two rooms above the venue.", first});
    }
    std::sort(state.mails.begin(), state.mails.end(), [](const Mail &a, const Mail &b) { return a.sentAt < b.sentAt; });
}

JsonObject rights(const QStringList &granted, bool readOnly) {
    JsonObject all;
    for (const char *right : {"financials", "contracts", "promote", "plan", "venue_management", "media_management",
                              "email_templates", "tour_itinerary", "tour_creation", "artist_creation"})
        all.set(QString("allow_") + right, granted.contains(right));
    all.set("is_read_only", readOnly);
    return all;
}

} // namespace

void addSampleAccounts(State &state, QDate today, const QString &address) {
    const auto &acts = sampleActs();
    const auto &glassHarbour = acts[0], &junoVale = acts[1], &marrowAndPine = acts[2], &herrera = acts[3];
    const Json::List managed{artist(glassHarbour, address), artist(junoVale, address), artist(marrowAndPine, address)};
    const qint64 mara = 7, tomas = 8, jonas = 9, petra = 10;
    state.addAccount({.id = mara,
                      .email = ownerEmail,
                      .displayName = "Mara Lindqvist",
                      .password = samplePassword,
                      .roles = {"subscriber"},
                      .settings = settings(managed, false)});
    state.addAccount({.id = tomas,
                      .email = secondOwnerEmail,
                      .displayName = "Tomás Herrera",
                      .password = samplePassword,
                      .roles = {"subscriber"},
                      .settings = settings({artist(herrera, address)}, true)});
    state.addAccount({.id = jonas,
                      .email = guestEmail,
                      .displayName = "Jonas Weber",
                      .password = samplePassword,
                      .roles = {"velquarin_guest"},
                      .settings = settings({}, false)});
    state.addAccount({.id = petra,
                      .email = newGuestEmail,
                      .displayName = "Petra Nilsen",
                      .password = samplePassword,
                      .roles = {"velquarin_guest"},
                      .settings = {}});

    const QString manager = "Jonas Weber", agent = "Mara Lindqvist";
    const QString running = addTour(state, mara,
                                    {.name = "Northern Lights Tour",
                                     .act = &glassHarbour,
                                     .start = today.addDays(-12),
                                     .days = 28,
                                     .towns = {"Gothenburg", "Copenhagen", "Hamburg", "Berlin", "Leipzig", "Prague",
                                               "Vienna", "Munich", "Zurich", "Stuttgart", "Cologne", "Amsterdam",
                                               "Utrecht", "Antwerp", "Paris", "London", "Manchester", "Glasgow"},
                                     .progress = TourSketch::Booked,
                                     .colour = "blue",
                                     .manager = manager,
                                     .agent = agent,
                                     .weekdays = {}},
                                    today, address);
    const QString next = addTour(state, mara,
                                 {.name = "Neon Garden UK",
                                  .act = &junoVale,
                                  .start = today.addDays(74),
                                  .days = 15,
                                  .towns = {"Leeds", "Newcastle upon Tyne", "Edinburgh", "Glasgow", "Belfast", "Dublin",
                                            "Cardiff", "Bristol", "Brighton", "London"},
                                  .progress = TourSketch::Booked,
                                  .colour = "purple",
                                  .manager = manager,
                                  .agent = agent,
                                  .weekdays = {}},
                                 today, address);
    const QString planned = addTour(state, mara,
                                    {.name = "Appalachian Weekends",
                                     .act = &marrowAndPine,
                                     .start = today.addDays(120),
                                     .days = 42,
                                     .towns = {"Asheville", "Nashville", "Atlanta", "Pittsburgh", "Cleveland"},
                                     .progress = TourSketch::Planned,
                                     .colour = "green",
                                     .manager = manager,
                                     .agent = agent,
                                     .weekdays = {5, 6}},
                                    today, address);
    addTour(state, mara,
            {.name = "Boat Shed Sessions",
             .act = &glassHarbour,
             .start = today.addDays(-230),
             .days = 12,
             .towns = {"Oslo", "Bergen", "Trondheim", "Stockholm", "Uppsala", "Malmö", "Aarhus", "Odense"},
             .progress = TourSketch::Booked,
             .colour = "orange",
             .manager = manager,
             .agent = agent,
             .weekdays = {}},
            today, address);
    addTour(state, mara,
            {.name = "Japan, maybe",
             .act = &junoVale,
             .start = today.addDays(260),
             .days = 12,
             .towns = {"Tokyo", "Osaka"},
             .progress = TourSketch::Idea,
             .colour = "none",
             .manager = {},
             .agent = agent,
             .weekdays = {}},
            today, address);

    const QString south =
        addTour(state, tomas,
                {.name = "Canciones del Sur",
                 .act = &herrera,
                 .start = today.addDays(25),
                 .days = 12,
                 .towns = {"Granada", "Seville", "Valencia", "Barcelona", "Bilbao", "Madrid", "Lisbon", "Porto"},
                 .progress = TourSketch::Booked,
                 .colour = "yellow",
                 .manager = manager,
                 .agent = {},
                 .weekdays = {}},
                today, address);
    addTour(state, tomas,
            {.name = "Two Shores",
             .act = &herrera,
             .start = today.addDays(-400),
             .days = 7,
             .towns = {"Austin", "Dallas", "Denver", "Phoenix", "Los Angeles"},
             .progress = TourSketch::Booked,
             .colour = "red",
             .manager = {},
             .agent = {},
             .weekdays = {}},
            today, address);

    for (const QString &booked : {running, next}) addConversations(state, booked, *state.account(mara));

    // The guest runs Mara's tour on the road, may look at the next one, and only reads along at Tomás'.
    // The sound engineer has not answered yet.
    state.guests << GuestAccess{.owner = mara,
                                .guest = jonas,
                                .tours = {running, planned},
                                .rights = rights({"plan", "venue_management", "tour_itinerary"}, false),
                                .tourRights = {{running, rights({"plan", "venue_management", "tour_itinerary"}, false)},
                                               {planned, rights({"plan", "tour_itinerary"}, true)}},
                                .invitedAt = DateTime(today.addDays(-140)).toIso(),
                                .acceptedAt = DateTime(today.addDays(-139)).toIso()}
                 << GuestAccess{.owner = tomas,
                                .guest = jonas,
                                .tours = {south},
                                .rights = rights({"tour_itinerary"}, true),
                                .tourRights = {{south, rights({"tour_itinerary"}, true)}},
                                .invitedAt = DateTime(today.addDays(-30)).toIso(),
                                .acceptedAt = DateTime(today.addDays(-30)).toIso()}
                 << GuestAccess{.owner = mara,
                                .guest = petra,
                                .tours = {running},
                                .rights = rights({"tour_itinerary"}, true),
                                .tourRights = {{running, rights({"tour_itinerary"}, true)}},
                                .invitedAt = DateTime(today.addDays(-2)).toIso(),
                                .acceptedAt = {}};
}

} // namespace local_service
