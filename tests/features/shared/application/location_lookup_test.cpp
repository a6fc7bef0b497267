#include "features/shared/application/location_lookup.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct LocationLookupTest : testing::Test {
    void type(const QString &text) { (void)lookup.textChanged(text); }

    QStringList searched;
    QList<Answer<QStringList>> answers;
    std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    LocationLookup lookup{[this](QString text) {
                              searched << text;
                              answers << Answer<QStringList>();
                              return answers.last().task();
                          },
                          clock};
};

TEST_F(LocationLookupTest, WaitsForAPauseAndThreeCharacters) {
    for (const char *text : {"B", "Be", "Ber", "Berl"}) {
        type(text);
        clock->advance(300ms);
    }
    EXPECT_EQ(searched, QStringList());
    clock->advance(200ms);
    EXPECT_EQ(searched, QStringList("Berl"));
    EXPECT_TRUE(lookup.result().loading);
    answers[0].give({"Berlin, Germany"});
    EXPECT_EQ(lookup.result(), (LocationLookup::Result{.places = {"Berlin, Germany"}}));

    type("Be");
    clock->advance(500ms);
    EXPECT_EQ(lookup.result(), LocationLookup::Result());
    EXPECT_EQ(searched.size(), 1);
}

TEST_F(LocationLookupTest, DropsTheAnswerToAnOlderText) {
    type("Berl");
    clock->advance(500ms);
    type("Bern");
    clock->advance(500ms);
    answers[1].give({"Bern, Switzerland"});
    answers[0].give({"Berlin, Germany"});
    EXPECT_EQ(lookup.result().places, QStringList("Bern, Switzerland"));
}

TEST_F(LocationLookupTest, DoesNotLookUpWhatWasChosen) {
    type("Berl");
    clock->advance(500ms);
    answers[0].give({"Berlin"});
    type("Berli");
    lookup.choose("Berlin");
    type("Berlin");
    clock->advance(500ms);
    EXPECT_EQ(searched.size(), 1);
    EXPECT_EQ(lookup.result(), LocationLookup::Result());
    type("Berli");
    clock->advance(500ms);
    EXPECT_EQ(searched.last(), "Berli");
}

TEST_F(LocationLookupTest, TellsOfAFailureUntilTheNextResult) {
    type("Berl");
    clock->advance(500ms);
    answers[0].fail(std::make_exception_ptr(std::runtime_error("offline")));
    EXPECT_EQ(lookup.result(), (LocationLookup::Result{.error = "Could not fetch locations."}));
    type("Berlin");
    clock->advance(500ms);
    EXPECT_EQ(lookup.result(), (LocationLookup::Result{.loading = true}));
}

} // namespace
