#include "core/utils/validators.h"

#include <gtest/gtest.h>

namespace {

TEST(Validators, KnowEmailAddresses) {
    const QString longest(63, 'a');
    for (const QString &good : {QString("jane@venue.example"), QString(".jane.@localhost"),
                                QString("o'neil+gigs@a-b.co"), "x@" + longest + ".de"})
        EXPECT_TRUE(isValidEmail(good)) << qPrintable(good);
    for (const QString &bad :
         {QString(), QString("jane"), QString("ja ne@venue.de"), QString(" jane@venue.de"), QString("jane@venue.de\n"),
          QString("a@b@c.de"), QString("a@b..de"), QString("a@b.de."), QString("a@.de"), QString("a@-b.de"),
          QString("a@b-.de"), QString("jané@venue.de"), "x@" + longest + "a.de"})
        EXPECT_FALSE(isValidEmail(bad)) << qPrintable(bad);
}

TEST(Validators, LetAnEmailFieldStayEmpty) {
    EXPECT_EQ(validateEmail(""), "");
    EXPECT_EQ(validateEmail("jane@venue.example"), "");
    EXPECT_EQ(validateEmail("jane"), "Invalid email format");
}

} // namespace
