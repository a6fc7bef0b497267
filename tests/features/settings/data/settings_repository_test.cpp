#include "features/artists/domain/artist.h"
#include "features/settings/data/settings_repository.h"
#include "features/settings/domain/advance_template.h"
#include "features/settings/domain/fuel_settings_state.h"

#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

Artist artist(const QString &id, const QString &name) {
    Artist artist;
    artist.id = id;
    artist.name = name;
    return artist;
}

class SettingsRepositoryTest : public testing::Test {
protected:
    const std::shared_ptr<FakeKeyValueStore> preferences = std::make_shared<FakeKeyValueStore>();
    SettingsRepository repository{preferences};
};

TEST_F(SettingsRepositoryTest, EverySettingKeepsItsKind) {
    EXPECT_EQ(repository.getSettings("7"), AppSettings()) << "an empty machine has the usual settings";

    AppSettings settings;
    settings.emailProvider = "Gmail";
    settings.customBookingTemplateArtist = "[not a list]";
    settings.fuelPrice = 2;
    settings.allowPlan = false;
    settings.artists = {shared(artist("1", "Ida"))};
    settings.advanceTemplates = {shared(AdvanceTemplate::defaultTemplate())};
    resultOf(repository.saveAllSettings(settings, "7"));
    EXPECT_EQ(repository.getSettings("7").toMap(), settings.toMap());

    const JsonObject &file = preferences->stored;
    EXPECT_EQ(file[u"allowPlan"], Json(false));
    EXPECT_EQ(file[u"fuelPrice"], Json(2.0));
    EXPECT_EQ(file[u"customBookingTemplateArtist"], "[not a list]");
    EXPECT_TRUE(file[u"artists_7"].isText());
    EXPECT_FALSE(file.contains(u"customBookingTemplateManager"));
    resultOf(repository.saveAllSettings({}, "7"));
    EXPECT_FALSE(preferences->stored.contains(u"emailProvider"));
}

TEST_F(SettingsRepositoryTest, OlderArtistsGoToTheFirstAccountAlone) {
    (void)preferences->set("artists", R"([{"id":"1","name":"Ida"}])");
    EXPECT_TRUE(repository.getArtists("8").isEmpty()) << "looking at another account moves nothing";
    EXPECT_EQ(repository.getSettings("7").artists.size(), 1);
    EXPECT_FALSE(preferences->contains("artists"));
    EXPECT_TRUE(repository.getSettings("8").artists.isEmpty());
    EXPECT_EQ(repository.getArtists("7").size(), 1);
}

TEST_F(SettingsRepositoryTest, ADamagedListTakesNothingElseAlong) {
    (void)preferences->set("advanceTemplates", "[{");
    (void)preferences->set("artists_7", "{}");
    (void)preferences->set("dateFormat", "dd/MM/yyyy");
    EXPECT_EQ(repository.getSettings("7").dateFormat, "dd/MM/yyyy");
    EXPECT_TRUE(repository.getSettings("7").advanceTemplates.isEmpty());
    (void)preferences->set("dateFormat", 5);
    EXPECT_THROW(repository.getSettings("7"), ReadError);
}

TEST_F(SettingsRepositoryTest, ASignOutTakesTheSettingsAndNothingElse) {
    AppSettings settings;
    settings.onboardingCompleted = settings.showsFuelPerGallon = true;
    settings.artists = {shared(artist("1", "Ida"))};
    resultOf(repository.saveAllSettings(settings, "7"));
    resultOf(repository.saveArtists(settings.artists, "8"));
    SettingsChanges changes;
    changes.add("dateFormat", {}, "dd/MM/yyyy");
    resultOf(repository.saveChanges(changes, "7", "7"));
    (void)preferences->set("lastUserId", "7");

    resultOf(repository.clearAll());
    EXPECT_EQ(preferences->stored.size(), 3);
    EXPECT_TRUE(repository.isOnboardingCompleted());
    EXPECT_EQ(repository.getChanges("7", "7").stored(), changes.stored());
    EXPECT_TRUE(repository.getChanges("8", "8").isEmpty());
    EXPECT_TRUE(repository.getChanges("7", "8").isEmpty());

    resultOf(repository.forgetLastUser());
    EXPECT_FALSE(repository.isOnboardingCompleted());
}

} // namespace
