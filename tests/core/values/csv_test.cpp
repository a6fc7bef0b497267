#include "core/values/csv.h"

#include <gtest/gtest.h>

using Cells = QList<QStringList>;

TEST(Csv, ReadsCellsAsText) {
    const std::pair<const char *, Cells> cases[] = {
        {"a,b\n1,02\n", {{"a", "b"}, {"1", "02"}}},
        {"a,b\r\n1,\r\n", {{"a", "b"}, {"1", ""}}},
        {"\"a, b\",\"say \"\"hi\"\"\"\n\"two\nlines\",x", {{"a, b", "say \"hi\""}, {"two\nlines", "x"}}},
        {"\n\na\n\n", {{"a"}}},
        {",\n", {{"", ""}}},
        {"", {}},
        {"6\" pipe,b", {{"6\" pipe", "b"}}},
        {"\"a\"b,c", {{"ab", "c"}}},
        {"a,\"open\nb,c", {{"a", "open\nb,c"}}},
    };
    for (const auto &[text, cells] : cases) EXPECT_EQ(csvCells(QString(text)), cells) << text;
}

TEST(Csv, RowsHaveTheCellsOfTheirHeader) {
    const auto rows = csvRows(u"Venue, Location \nBlue Room,Leeds\nshort\nA,B,C\nHall,\n");
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0], (JsonObject{{"Venue", "Blue Room"}, {"Location", "Leeds"}}));
    EXPECT_EQ(rows[1][u"Location"].toString("none"), "");
    EXPECT_TRUE(csvRows(u"Venue,Location\n").isEmpty());
    EXPECT_TRUE(csvRows(u" \n").isEmpty());
}

TEST(Csv, WritesTheColumnsOfTheFirstRow) {
    const QList<JsonObject> rows{
        {{"Venue", "The \"Blue\" Room"}, {"Score", 7.0}, {"Note", nullptr}},
        {{"Note", "two\r\nlines; more"}, {"Venue", "Hall, West"}, {"Other", "x"}},
    };
    EXPECT_EQ(csvText(rows), "Venue,Score,Note\n\"The \"\"Blue\"\" Room\",7.0,\n\"Hall, West\",,\"two lines; more\"");
    EXPECT_EQ(csvText({}), "");
}

TEST(Csv, ReadsBackWhatItWrote) {
    const QList<JsonObject> rows{{{"City, Country", "a,b"}, {"b", "\""}}, {{"City, Country", ""}, {"b", " x "}}};
    EXPECT_EQ(csvRows(csvText(rows)), rows);
}
