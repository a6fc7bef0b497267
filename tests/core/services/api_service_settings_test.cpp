#include "features/artists/domain/artist.h"
#include "support/api_fixture.h"

using local_service::Fault;

namespace {

const QByteArray rest = "/wp-json/velquarin/v1/";

class SettingsEndpointsTest : public ApiFixture {
protected:
    const QByteArray now = QByteArray::number(clock->now().milliseconds());
};

TEST_F(SettingsEndpointsTest, ReadsPastEveryCache) {
    EXPECT_FALSE(resultOf(api->fetchAllUserData())[u"tours"].list().isEmpty());
    EXPECT_EQ(lastRequest("GET user-data").target, rest + "user-data?summary=true&_t=" + now);
    resultOf(api->fetchUserSettings());
    EXPECT_EQ(lastRequest("GET user-settings").target, rest + "user-settings?_t=" + now);
    resultOf(api->fetchUserSettings("7 & 8"));
    EXPECT_EQ(lastRequest("GET user-settings").target, rest + "user-settings?_t=" + now + "&account_id=7%20%26%208");
}

// Whoever takes a failure for an account without settings sends the local defaults over them.
TEST_F(SettingsEndpointsTest, NoSettingsIsNotTheSameAsNoAnswer) {
    const struct {
        Fault answer;
        std::optional<JsonObject> expected;
    } cases[] = {
        {{.status = 200, .body = JsonObject{{"role", "artist"}}}, JsonObject{{"role", "artist"}}},
        {{.status = 200, .body = Json::List()}, JsonObject()},
        {{.noJson = true}, {}},
        {{.status = 200, .body = Json::List{1}}, {}},
        {{.status = 500}, {}},
        {{.delivery = Fault::Half}, {}},
    };
    for (const auto &[answer, expected] : cases) {
        service.fail("GET user-settings", answer);
        EXPECT_EQ(resultOf(api->fetchUserSettings()), expected);
        service.fail("GET user-data", answer);
        EXPECT_EQ(resultOf(api->fetchAllUserData()), expected.value_or(JsonObject()));
    }
}

TEST_F(SettingsEndpointsTest, WritersAnswerWhetherTheServiceTookIt) {
    Artist artist;
    artist.id = "a/1";
    artist.name = "Ida";
    const struct {
        const char *route;
        QByteArray target, body;
        std::function<Task<bool>()> run;
    } cases[] = {
        {"POST user-settings", "user-settings", R"({"role":"manager"})",
         [&] { return api->updateUserSettings({{"role", "manager"}}); }},
        {"POST artists", "artists", Json(Json::List{artist.toMap()}).toUtf8(),
         [&] { return api->updateArtistsList({artist}); }},
        {"POST artists", "artists?account_id=" + user->id.toUtf8(), "[]",
         [&] { return api->updateArtistsList({}, user->id); }},
        {"DELETE artists/{}", "artists/a%2F1", "", [&] { return api->deleteArtist("a/1"); }},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(expected.target.toStdString());
        service.fail(expected.route, {.status = 500});
        EXPECT_FALSE(resultOf(expected.run()));
        service.fail(expected.route, {.status = 200, .body = JsonObject()});
        EXPECT_TRUE(resultOf(expected.run()));
        EXPECT_EQ(lastRequest(expected.route).target, rest + expected.target);
        EXPECT_EQ(lastRequest(expected.route).body, expected.body);
    }
}

TEST_F(SettingsEndpointsTest, NothingWaitsForANetwork) {
    service.stop();
    connectivity->change({Connection::None});
    EXPECT_FALSE(resultOf(api->updateUserSettings({})));
    EXPECT_FALSE(resultOf(api->updateArtistsList({})));
    EXPECT_FALSE(resultOf(api->deleteArtist("1")));
    EXPECT_FALSE(resultOf(api->fetchUserSettings()));
    EXPECT_TRUE(resultOf(api->fetchAllUserData()).isEmpty());
}

} // namespace
