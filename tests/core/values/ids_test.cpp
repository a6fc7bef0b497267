#include "core/values/ids.h"

#include <gtest/gtest.h>

TEST(Ids, AreRandomUuids) {
    const QRegularExpression form("^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$");
    EXPECT_TRUE(form.match(randomUuid()).hasMatch());
    EXPECT_NE(randomUuid(), randomUuid());
}

TEST(Ids, OnlyNamesThatStayInTheirFolderBecomePathParts) {
    for (const char *name : {"tour_1765432100000", "a b", "..a", "Zürich"}) EXPECT_TRUE(safePathPart(name)) << name;
    for (const char *name : {"", ".", "..", "a/b", "..\\b", "C:"}) EXPECT_FALSE(safePathPart(name)) << name;
    EXPECT_FALSE(safePathPart(QString("a") + QChar('\0') + "b"));
}
