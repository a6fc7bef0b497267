#include "core/services/settings_api.h"

#include "features/artists/domain/artist.h"
#include "support/api_fixture.h"

using local_service::Fault;

namespace {

const QByteArray rest = "/wp-json/velquarin/v1/";

class SettingsApiTest : public ApiFixture {
protected:
    SettingsApi settings{api};
    const QByteArray now = QByteArray::number(clock->instant().milliseconds());
};

TEST_F(SettingsApiTest, ReadsPastEveryCache) {
    EXPECT_FALSE(resultOf(settings.fetchAllUserData())[u"tours"].list().isEmpty());
    EXPECT_EQ(lastRequest("GET user-data").target, rest + "user-data?summary=true&_t=" + now);
    resultOf(settings.fetchUserSettings());
    EXPECT_EQ(lastRequest("GET user-settings").target, rest + "user-settings?_t=" + now);
    resultOf(settings.fetchUserSettings("7 & 8"));
    EXPECT_EQ(lastRequest("GET user-settings").target, rest + "user-settings?_t=" + now + "&account_id=7%20%26%208");
}

// Whoever takes a failure for an account without settings sends the local defaults over them.
TEST_F(SettingsApiTest, NoSettingsIsNotTheSameAsNoAnswer) {
    const struct {
        Fault answer;
        std::optional<JsonObject> expected;
    } cases[] = {
        {{.status = 200, .body = JsonObject{{"role", "artist"}}}, JsonObject{{"role", "artist"}}},
        {{.status = 200, .body = Json::List()}, JsonObject()},
        {{.status = 200, .body = ""}, JsonObject()},
        {{.status = 200, .body = false}, {}}, // it didn't know whose settings to look for
        {{.status = 200, .body = JsonObject{{"success", false}}}, {}},
        {{.noJson = true}, {}},
        {{.status = 200, .body = Json::List{1}}, {}},
        {{.status = 500}, {}},
        {{.delivery = Fault::Half}, {}},
    };
    for (const auto &[answer, expected] : cases) {
        service.fail("GET user-settings", answer);
        service.fail("GET user-data", answer);
        if (expected)
            EXPECT_EQ(resultOf(settings.fetchUserSettings()), *expected);
        else
            EXPECT_THROW(resultOf(settings.fetchUserSettings()), std::runtime_error);
        if (expected && !expected->isEmpty())
            EXPECT_EQ(resultOf(settings.fetchAllUserData()), *expected);
        else
            EXPECT_THROW(resultOf(settings.fetchAllUserData()), std::runtime_error);
    }
    service.fail("GET user-settings", {.status = 200, .body = JsonObject{{"success", true}, {"data", Json()}}});
    EXPECT_THROW(resultOf(settings.fetchUserSettings()), std::runtime_error) << "a mere confirmation";
}

TEST_F(SettingsApiTest, ChangesSayWhenTheyFailed) {
    Artist artist;
    artist.id = "a/1";
    artist.name = "Ida";
    const struct {
        const char *route;
        QByteArray target, body;
        std::function<Task<>()> run;
    } cases[] = {
        {"POST user-settings", "user-settings", R"({"role":"manager"})",
         [&] { return settings.updateUserSettings({{"role", "manager"}}); }},
        {"POST artists", "artists", Json(Json::List{artist.toMap()}).toUtf8(),
         [&] { return settings.updateArtistsList({artist}); }},
        {"POST artists", "artists?account_id=" + user->id.toUtf8(), "[]",
         [&] { return settings.updateArtistsList({}, user->id); }},
        {"DELETE artists/{}", "artists/a%2F1", "", [&] { return settings.deleteArtist("a/1"); }},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(expected.target.toStdString());
        for (const Fault &fault : {Fault{.status = 500}, Fault{.noJson = true},
                                   Fault{.status = 200, .body = JsonObject{{"success", false}}}}) {
            service.fail(expected.route, fault);
            EXPECT_THROW(resultOf(expected.run()), HttpFailure);
        }
        service.fail(expected.route, {.status = 200, .body = JsonObject()});
        EXPECT_NO_THROW(resultOf(expected.run()));
        EXPECT_EQ(lastRequest(expected.route).target, rest + expected.target);
        EXPECT_EQ(lastRequest(expected.route).body, expected.body);
    }
}

TEST_F(SettingsApiTest, EmojisGoAsTheyAreWhereTheyAreKept) {
    const JsonObject loud{{"customMediaTemplateArtist", "Hi \U0001F3A4"}};
    service.fail("GET user-settings", {.status = 200, .body = loud});
    resultOf(settings.updateUserSettings(loud));
    EXPECT_EQ(service.requests("POST user-settings").size(), 1);
    EXPECT_EQ(lastRequest("POST user-settings").json(), Json(loud));
    service.heal();
    resultOf(settings.updateUserSettings(loud));
    EXPECT_EQ(lastRequest("POST user-settings").json()[u"customMediaTemplateArtist"], Json("Hi &#x1f3a4;"));
    EXPECT_EQ(resultOf(settings.fetchUserSettings()), loud);
}

TEST_F(SettingsApiTest, NothingWaitsForANetwork) {
    service.stop();
    connectivity->change({Connection::None});
    for (const auto &task :
         {settings.updateUserSettings({}), settings.updateArtistsList({}), settings.deleteArtist("1")})
        EXPECT_THROW(resultOf(task), HttpFailure);
    for (const auto &task : {settings.fetchUserSettings(), settings.fetchAllUserData()})
        EXPECT_THROW(resultOf(task), HttpFailure);
}

TEST_F(SettingsApiTest, AnArtistWhoIsGoneAlreadyIsDeleted) {
    service.fail("DELETE artists/{}", {.status = 404});
    EXPECT_NO_THROW(resultOf(settings.deleteArtist("1")));
}

} // namespace
