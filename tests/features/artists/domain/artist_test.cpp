#include "features/artists/domain/artist.h"

#include <gtest/gtest.h>

namespace {

TEST(Artist, IsWrittenAsItWasRead) {
    const char *json =
        R"({"id":"7","name":"The Band","genre":null,"imageUrl":"","bio":"x","color":"red","isArchived":true})";
    EXPECT_EQ(Json(Artist::fromMap(Json::parse(json).value()).toMap()).toUtf8(), json);
}

TEST(Artist, GetsAnIdOfItsOwn) {
    const Artist one = Artist::fromMap(JsonObject{{"name", "A"}}), other = Artist::fromMap(JsonObject{{"name", "A"}});
    EXPECT_NE(one, other);
    Artist renamed = one;
    renamed.name = "B";
    EXPECT_EQ(one, renamed);
    EXPECT_EQ(renamed.toString(), "Artist(id: " + one.id + ", name: B, genre: null, isArchived: false)");
}

TEST(Artist, IsArchivedOnlyWhenItSaysSo) {
    for (const Json &yes : {Json(true), Json("true"), Json(1)})
        EXPECT_TRUE(Artist::fromMap(JsonObject{{"isArchived", yes}}).isArchived);
    for (const Json &no : {Json(false), Json("TRUE"), Json("1"), Json(2), Json(1.0), Json()})
        EXPECT_FALSE(Artist::fromMap(JsonObject{{"isArchived", no}}).isArchived);
}

TEST(ArtistSearchResult, IsNamedLikeTheSitesPage) {
    EXPECT_EQ((ArtistSearchResult{"Sigur  Rós & Co. 3", 42}).slug(), "42-sigur--rs--co-3");
    EXPECT_EQ((ArtistSearchResult{"1349", 42}).slug(), "42-1349");
}

TEST(ArtistSearchResult, KeepsANameWithoutLatinLetters) {
    for (const auto &[name, slug] : {std::pair("椎名林檎", "42-椎名林檎"),
                                     {"Кино 2", "42-кино-2"},
                                     {"فيروز", "42-فيروز"},
                                     {"!!!", "42-!!!"},
                                     {"../АИ?", "42-аи"},
                                     {"???", "42-"}})
        EXPECT_EQ((ArtistSearchResult{name, 42}).slug(), slug) << name;
}

} // namespace
