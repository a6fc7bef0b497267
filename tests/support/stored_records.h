#pragma once
// What reading a record from a stored map and writing it again makes of the map.
#include "core/values/json.h"

#include <gtest/gtest.h>

struct Rewritten {
    const char *stored;
    const char *written; // the members to look at
};

template<class Record> void expectRewritten(std::initializer_list<Rewritten> cases) {
    for (const auto &[stored, written] : cases) {
        const JsonObject map = Record::fromMap(Json::parse(stored).value()).toMap();
        const Json expected = Json::parse(written).value();
        for (const auto &member : expected.map())
            EXPECT_EQ(map[member.key].toUtf8(), member.value.toUtf8()) << stored << " at " << qPrintable(member.key);
    }
}

// Holds every key of the record, in order.
template<class Record> void expectUnchanged(const char *stored) {
    EXPECT_EQ(Json(Record::fromMap(Json::parse(stored).value()).toMap()).toUtf8(), stored);
}

template<class Record> void expectRefused(std::initializer_list<const char *> maps) {
    for (const char *stored : maps) EXPECT_THROW(Record::fromMap(Json::parse(stored).value()), ReadError) << stored;
}
