#include "features/tours/domain/tour_lineage.h"

#include "features/tours/data/vague_copies.h"

#include <gtest/gtest.h>

namespace {

// "a2x a3" as one writes them by hand: writer, upload and form. One without a writer came without a name. "b1=a2" says the
// same as a2.
QList<TourState> states(const char *text) {
    QList<TourState> states;
    for (const QString &word : QString(text).split(' ', Qt::SkipEmptyParts)) {
        const bool isNamed = word[0] != '?';
        const QString content = word.section('=', -1);
        states << TourState{isNamed ? word.first(1) : QString(), isNamed ? word.mid(1, 1).toLongLong() : 0,
                            isNamed ? content : content.mid(1)};
    }
    return states;
}

} // namespace

TEST(TourLineage, TheCommonStateIsTheLatestThatTheCopyIncludes) {
    const struct {
        const char *what, *known, *theirs;
        int common;
    } cases[] = {
        {"it was built on the latest", "a1 b1 a2", "b2 a2 b1 a1", 2},
        {"it never knew the latest", "a1 b1 a2", "b2 b1 a1", 1},
        {"an upload includes the earlier ones of its writer", "a1 b1 a2", "c1 a3", 2},
        {"both came to the same after the first", "a1 a2", "b3 b2=a2 a1", 1},
        {"what was there twice was put back here, which it never knew", "a1 a2 a3=a1", "b1 a2 a1", 1},
        {"it includes none", "a1 a2", "c1 b1", -1},
        {"a venue had answered when they read it", "a1 b1x b1y", "c1 b1x a1", 1},
        {"a venue has answered since, what isn't known here", "a1 b1x b1y", "b1z a1", 2},
        {"it includes what came without a name, and here is known", "a1 ?x a2", "b2 ?x a1", 1},
        {"the same, unknown here", "a1 b1 a2", "c1 ?y a1", 0},
        {"an upload lost its name on the way, and its writer still knows it", "a1 b1 a2", "c2 ?x c1=x a1", 0},
    };
    for (const auto &c : cases) {
        const CommonState common = commonState(states(c.known), {states(c.theirs)});
        EXPECT_EQ(common.place, c.common) << c.what;
        EXPECT_EQ(isVague({states(c.theirs)}, common, states(c.known)), QString(c.theirs).contains("?y")) << c.what;
    }
}

TEST(TourLineage, IsShortAndForgetsNoWriter) {
    TourLineage lineage{states("z1")};
    for (int upload = 1; upload <= 300; ++upload) {
        const TourState next{upload % 3 ? "a" : "b", upload, "4f1d2c3b5a"};
        lineage = TourLineage{{next}}.with(lineage);
    }
    EXPECT_TRUE(lineage.includes(states("z1").first())) << "a machine on a slow line has seen nothing since";
    EXPECT_TRUE(lineage.includes({"a", 299, "4f1d2c3b5a"}));
    EXPECT_LT(lineage.stored().toUtf8().size(), 1300);
    for (int run = 1; run <= 100; ++run)
        lineage = TourLineage{{{"run" + QString::number(run), 1, "4f1d2c3b5a"}}}.with(lineage);
    EXPECT_TRUE(lineage.isFull());
    EXPECT_LT(lineage.stored().toUtf8().size(), 1600);
}

// Copies that are kept here and on other computers are known by them.
TEST(TourLineage, HashesStayAsTheyWere) {
    const Json tour =
        *Json::parse(R"({"name": "Aurora", "fee": 1350.0, "days": 3, "rooms": {}, "notes": [], "bus": ""})");
    EXPECT_EQ(contentHash(tour.map()), "8acce39dfc");
}

TEST(TourLineage, WhatIncludesAnotherStandsBeforeIt) {
    const TourLineage joined = TourLineage{states("c1 a1 z1")}.with({states("b1 a1 y1")});
    EXPECT_EQ(joined.states, states("c1 b1 a1 z1 y1"));
    EXPECT_EQ(TourLineage{states("a1")}.with({states("b2 a1")}).states, states("a1 b2")) << "its own comes first";
}

TEST(TourLineage, CopiesThatSaySomethingElseSayNothing) {
    for (const char *member : {"null", "[]", "7", "[\"../a.1.x\", \"a.b.c\", 3, null]"})
        EXPECT_TRUE(TourLineage::in(JsonObject{{TourLineage::key, *Json::parse(member)}}).states.isEmpty()) << member;
    const TourLineage lineage{states("a1 b2 ?x")};
    EXPECT_EQ(TourLineage::in({{TourLineage::key, lineage.stored()}}).states, lineage.states);
}

// As when a list isn't told, or was left out of an upload.
TEST(TourLineage, LessMayBeIncludedOfAList) {
    TourLineage theirs{states("b1 a2 a1")};
    theirs.limit("notes", {states("a1")});
    theirs.limit("plans", {states("b1 a2")});
    EXPECT_EQ(theirs.lists.keys(), QStringList("notes")) << "of the plans nothing is missing";
    theirs.filled = {"notes", "invoices"};
    const TourLineage read = TourLineage::in({{TourLineage::key, theirs.stored()}});
    EXPECT_EQ(read.lists, theirs.lists);
    EXPECT_EQ(read.filled, theirs.filled);
    EXPECT_EQ(theirs.with({states("c1 a1")}).of("notes").states, states("a1 c1"));
    EXPECT_TRUE(theirs.with({states("c1 b1 a2")}).lists.isEmpty());
}
