#include "core/values/fields.h"

#include <gtest/gtest.h>

namespace {

enum class Weather { Sun, Rain };
constexpr auto namesOf(Weather) { return std::array{"sun", "rain"}; }

struct Song {
    QString title;
    JsonObject others;
    static Song fromMap(const Json &map);
    JsonObject toMap() const;
};

struct Show {
    QString town = "nowhere";
    std::optional<QString> note;
    bool open = true;
    qint64 guests = 0;
    std::optional<double> fee;
    std::optional<DateTime> date;
    Weather weather = Weather::Rain;
    QList<qint64> seats;
    Shared<Song> opener;
    QList<Shared<Song>> encores;
    std::optional<JsonObject> answers;
    static Show fromMap(const Json &map);
    JsonObject toMap() const;
};

Song Song::fromMap(const Json &map) {
    static const Fields<Song> fields{{"title", &Song::title, as::strictText}};
    return fields.read(map);
}
JsonObject Song::toMap() const { return {{"title", title}, {"others", others}}; }

std::optional<QString> joinedNote(const JsonObject &map) {
    if (!map.contains(u"note1")) return {};
    return map[u"note1"].text() + map[u"note2"].text();
}

const Fields<Show> &showFields() {
    static const Fields<Show> all{
        {{"town", "town_name"}, &Show::town, as::text},
        {"note", &Show::note, joinedNote},
        {"open", &Show::open, as::flag},
        {"guests", &Show::guests, as::truncatedNumber},
        {"fee", &Show::fee, as::numberInText},
        {"date", &Show::date, as::date},
        {"weather", &Show::weather, as::name<Weather>},
        {"seats", &Show::seats, as::listOf<as::wholeNumberInText>},
        {"opener", &Show::opener, as::record<Song>},
        {"encores", &Show::encores, as::strictRecords<Song>},
        {"answers", &Show::answers, as::map, WhenAbsent::LeftOut},
    };
    return all;
}
Show Show::fromMap(const Json &map) { return showFields().read(map); }
JsonObject Show::toMap() const { return showFields().write(*this); }

QString written(const char *json) { return Show::fromMap(Json::parse(json).value()).toMap()[u"town"].text(); }

// What reading and writing a map with this one member makes of it.
QByteArray rewritten(const char *member) {
    const Json map = Json::parse("{" + QString::fromUtf8(member) + "}").value();
    return Json(Show::fromMap(map).toMap()[map.map().begin()->key]).toUtf8();
}

} // namespace

TEST(Fields, AnEmptyMapLeavesWhatANewRecordHas) {
    EXPECT_EQ(Json(Show::fromMap(JsonObject()).toMap()).toUtf8(),
              R"({"town":"nowhere","note":null,"open":true,"guests":0,"fee":null,"date":null,"weather":"rain",)"
              R"("seats":[],"opener":null,"encores":[]})");
}

TEST(Fields, EachRuleReadsAndWritesItsKind) {
    const std::pair<const char *, const char *> cases[] = {
        {R"("town":12)", R"("12")"},
        {R"("town":null)", R"("nowhere")"},
        {R"("open":" No ")", "false"},
        {R"("open":2)", "true"},
        {R"("open":0)", "false"},
        {R"("guests":-2.9)", "-2"},
        {R"("fee":7)", "7.0"},
        {R"("fee":"7.5")", "7.5"},
        {R"("fee":"a lot")", "null"},
        {R"("date":"2026-03-01")", R"("2026-03-01T00:00:00.000")"},
        {R"("date":"soon")", "null"},
        {R"("weather":"sun")", R"("sun")"},
        {R"("weather":"Sun")", R"("rain")"},
        {R"("weather":1)", R"("rain")"},
        {R"("seats":[1,"3","x",2.0])", "[1,3]"},
        {R"("seats":{"0":1,"4":3})", "[1,3]"},
        {R"("seats":"[1,3]")", "[1,3]"},
        {R"("seats":"\"[1,3]\"")", "[1,3]"},
        {R"("seats":"")", "[]"},
        {R"("seats":false)", "[]"},
        {R"("seats":{})", "[]"},
        {R"("answers":[])", "{}"},
        {R"("opener":{"title":"A"})", R"({"title":"A","others":{}})"},
        {R"("opener":{"b":1,"title":"A","a":null})", R"({"title":"A","others":{"b":1,"a":null}})"},
        {R"("answers":{"b":1,"a":"x"})", R"({"b":1,"a":"x"})"},
    };
    for (const auto &[member, stored] : cases) EXPECT_EQ(rewritten(member), stored) << member;
}

TEST(Fields, TheFirstKeyThatHoldsSomethingCounts) {
    EXPECT_EQ(written(R"({"town_name":"Leeds"})"), "Leeds");
    EXPECT_EQ(written(R"({"town_name":"Leeds","town":null})"), "Leeds");
    EXPECT_EQ(written(R"({"town_name":"Leeds","town":""})"), "");
}

TEST(Fields, ARuleMayLookAtOtherKeys) {
    EXPECT_EQ(Show::fromMap(Json::parse(R"({"note":"x","note2":"b","note1":"a"})").value()).note, "ab");
    EXPECT_EQ(Show::fromMap(Json::parse(R"({"note":"x"})").value()).note, std::nullopt);
}

TEST(Fields, WhatAStrictRuleRefusesIsToldWithItsPath) {
    const std::pair<const char *, const char *> cases[] = {
        {R"({"guests":"5"})", "guests: expected a number, found text"},
        {R"({"seats":"1"})", "seats: expected a list, found text"},
        {R"({"seats":{"0":1,"last":3}})", "seats: expected a list, found a map"},
        {R"({"encores":[{"title":"A"},{"title":5}]})", "encores: title: expected text, found a number"},
        {R"({"answers":[1]})", "answers: expected a map, found a list"},
        {"[]", "expected a map, found a list"},
    };
    for (const auto &[map, told] : cases) {
        try {
            Show::fromMap(Json::parse(map).value());
            ADD_FAILURE() << map;
        } catch (const ReadError &error) {
            EXPECT_STREQ(error.what(), told);
        }
    }
}
