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

// As a newer version may write it: with one more member in each of its maps.
inline Json ofNewerVersion(const Json &stored) {
    if (stored.isList()) {
        Json::List list;
        for (const Json &element : stored.list()) list << ofNewerVersion(element);
        return list;
    }
    if (!stored.isMap()) return stored;
    JsonObject map;
    for (const auto &[key, value] : stored.map()) map.set(key, ofNewerVersion(value));
    map.set("addedByNewerVersion", "keep me");
    return map;
}

// Holds every key of the record, in order.
template<class Record> void expectUnchanged(const char *stored) {
    const Json map = Json::parse(stored).value(), newer = ofNewerVersion(map);
    EXPECT_EQ(Json(Record::fromMap(map).toMap()).toUtf8(), stored);
    EXPECT_EQ(Json(Record::fromMap(newer).toMap()).toUtf8(), newer.toUtf8());
}

template<class Record> void expectRefused(std::initializer_list<const char *> maps) {
    for (const char *stored : maps) EXPECT_THROW(Record::fromMap(Json::parse(stored).value()), ReadError) << stored;
}
