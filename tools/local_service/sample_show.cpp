#include "local_service/sample_show.h"

#include "local_service/variety.h"

#include "core/values/date_time.h"

#include <QUuid>

namespace local_service {

namespace {

// One list of a show's sheets; every entry gets an id of its own.
class Sheet {
public:
    Sheet(const ShowSketch &show, const QString &name)
        : about(show.venue->id + show.date.toString(Qt::ISODate) + name) {}
    Sheet &add(JsonObject entry) {
        const QString id =
            QUuid::createUuidV5(QUuid(), about + QString::number(entries.size())).toString(QUuid::WithoutBraces);
        JsonObject withId{{"id", id}};
        for (const auto &[key, value] : entry) withId.set(key, value);
        entries << withId;
        return *this;
    }
    operator Json() const { return entries; }

private:
    QString about;
    Json::List entries;
};

QString statusOf(const ShowSketch &show) {
    const auto ahead = show.today.daysTo(show.date);
    return ahead <= 7 ? "confirmed" : ahead <= 18 ? "venue_submitted" : ahead <= 35 ? "pending_venue" : "draft";
}

Json answersOf(const ShowSketch &show) {
    const QString contact = show.venue->firstName + ' ' + show.venue->lastName;
    return JsonObject{{"loadInTime", "15:30"},
                      {"soundcheckTime", "16:30"},
                      {"doorsTime", "19:30"},
                      {"venueContactName", contact},
                      {"venueContactPhone", show.venue->phone},
                      {"parkingInfo", "One van can stand in the yard behind the building. Ring at the blue door."},
                      {"technicalNotes", "House desk with 32 channels, four monitor mixes."}};
}

Json setlistOf(const ShowSketch &show) {
    Sheet sheet(show, "setlist");
    const Variety vary(quint32(show.date.toJulianDay()));
    const auto &songs = show.act->songs;
    for (int i = 0, first = vary.between(0, int(songs.size()) - 1, 1); i < songs.size(); ++i) {
        const QString minutes = QString::number(vary.between(3, 5, 10 + quint32(i))) + ':' +
                                QString::number(vary.between(10, 59, 40 + quint32(i)));
        sheet.add({{"title", songs[(first + i) % songs.size()]},
                   {"duration", minutes},
                   {"notes", i == 4 ? Json("Tune to drop D") : Json()}});
    }
    return sheet;
}

Json guestsOf(const ShowSketch &show) {
    Sheet sheet(show, "guests");
    const Variety vary(quint32(show.date.toJulianDay()), 5);
    const QStringList first{"Sofia", "Daniel", "Amelie", "Noah", "Clara", "Finn"},
        last{"Bergman", "Reyes", "Fischer", "Okoye", "Laurent", "Hughes"};
    for (quint32 i = 0; i < 5; ++i)
        sheet.add({{"name", vary.of(first, i) + ' ' + vary.of(last, 20 + i)},
                   {"plusOnes", vary.between(0, 2, 40 + i)},
                   {"notes", i == 0 ? Json("Photographer's friend, front row") : Json()}});
    return sheet;
}

struct Source {
    QString instrument, microphone, equipment;
};

QList<Source> sourcesOf(const QString &instruments) {
    QList<Source> all;
    if (instruments.contains("drums"))
        all << Source{"Kick", "Dynamic", "drum"} << Source{"Snare", "Dynamic", "drum"}
            << Source{"Overheads", "Condenser pair", "drum"};
    if (instruments.contains("bass")) all << Source{"Bass", "DI", "bassAmp"};
    if (instruments.contains("guitar"))
        all << Source{"Guitar", instruments.contains("electric") ? "Dynamic" : "DI", "guitarAmp"};
    if (instruments.contains("banjo")) all << Source{"Banjo", "DI", "diBox"};
    if (instruments.contains("keys") || instruments.contains("sampler")) all << Source{"Keys", "Stereo DI", "keyboard"};
    if (instruments.contains("violin") || instruments.contains("cello"))
        all << Source{"Strings", "Clip-on", "instrumentMic"};
    if (instruments.contains("vocals")) all << Source{"Vocals", "Dynamic", "vocalMic"};
    return all;
}

void addStage(JsonObject &schedule, const ShowSketch &show) {
    Sheet channels(show, "inputs"), plot(show, "plot");
    int channel = 0;
    for (int i = 0; i < show.act->members.size(); ++i) {
        const QString name = show.act->members[i].section(':', 0, 0),
                      instruments = show.act->members[i].section(": ", 1);
        const double x = (i + 1.0) / (double(show.act->members.size()) + 1);
        double y = 0.15; // from the back to the front
        for (const auto &source : sourcesOf(instruments)) {
            channels.add({{"channelNumber", ++channel},
                          {"instrument", source.instrument},
                          {"artist", name},
                          {"micOrDI", source.microphone},
                          {"notes", nullptr}});
            plot.add({{"type", source.equipment},
                      {"x", x},
                      {"y", source.equipment == "vocalMic" ? 0.85 : y},
                      {"rotation", 0.0},
                      {"label", source.instrument},
                      {"channelNumber", channel}});
            y += 0.22;
        }
    }
    schedule.set("inputList", channels);
    schedule.set("stagePlotItems", plot);
}

} // namespace

JsonObject sampleShow(const ShowSketch &show) {
    const QString status = statusOf(show),
                  token = QUuid::createUuidV5(QUuid(), show.venue->id + show.date.toString(Qt::ISODate))
                              .toString(QUuid::WithoutBraces);
    const QString contact = show.venue->firstName + ' ' + show.venue->lastName;
    JsonObject schedule{
        {"date", DateTime(show.date).toIso()},
        {"doorsTime", "19:30"},
        {"supportTime", "20:15"},
        {"headlinerTime", "21:15"},
        {"loadInTime", "15:30"},
        {"soundcheckTime", "16:30"},
        {"curfewTime", "23:00"},
        {"venueContactName", contact},
        {"venueContactPhone", show.venue->phone},
        {"productionContactName", nullptr},
        {"productionContactPhone", nullptr},
        {"parkingInfo", status == "confirmed" ? Json("In the yard behind the building") : Json()},
        {"notes", nullptr},
        {"technicalNotes", nullptr},
        {"status", status},
        {"advanceToken", status == "draft" ? Json() : Json(token)},
        {"venueSubmission", status == "venue_submitted" ? answersOf(show) : Json()},
        {"guestList", guestsOf(show)},
        {"setlist", setlistOf(show)},
        {"riderTechnical", QStringList{"Four monitor mixes", "One DI box for each acoustic instrument",
                                       "Drum riser 2 x 2 m", "Two 230 V outlets at the front of the stage"}},
        {"riderHospitality", QStringList{"Warm vegetarian meal for seven", "Still water on stage",
                                         "Fresh ginger and lemon", "A room that can be locked"}}};
    addStage(schedule, show);
    schedule.set(
        "crewSheet",
        Sheet(show, "crew")
            .add({{"name", "Jonas Weber"}, {"role", "Tour Manager"}, {"callTime", "14:30"}, {"notes", nullptr}})
            .add({{"name", "Petra Nilsen"},
                  {"role", "Sound Engineer"},
                  {"callTime", "15:00"},
                  {"notes", "Brings her own microphones"}}));
    schedule.set("pressCredentials", Sheet(show, "press")
                                         .add({{"name", "Amir Rahmani"},
                                               {"outlet", "Radio " + show.venue->place->city},
                                               {"type", "press"},
                                               {"notes", nullptr}}));
    schedule.set("merchItems",
                 Sheet(show, "merch")
                     .add({{"name", "T-shirt"}, {"price", "25"}, {"stock", 48}, {"notes", "Sizes S to XL"}})
                     .add({{"name", "Vinyl LP"}, {"price", "28"}, {"stock", 30}, {"notes", nullptr}})
                     .add({{"name", "Tote bag"}, {"price", "12"}, {"stock", 25}, {"notes", nullptr}}));
    schedule.set("ticketLinks",
                 Json::List{JsonObject{{"provider", "Venue box office"}, {"url", show.venue->website + "/tickets"}}});
    return schedule;
}

} // namespace local_service
