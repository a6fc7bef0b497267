#include "core/utils/named_days.h"

#include <gtest/gtest.h>

TEST(NamedDays, AreFoundHoweverTheyAreWritten) {
    for (const char *text :
         {"2026-03-05", "2026-03-04 to 2026-03-05", "5.3.2026", "Do., 05.03.26, 20 Uhr", "am 5.3. in Leeds",
          "5. 3. 2026", "03/05/2026", "05/03/26", "March 5, 2026", "Thursday, March 5th", "Mar 5", "5th of March",
          "5. März 2026", "5 mars", "5 de marzo de 2026", "the 5th day of March, 2026", "4. und 5. Mär.", "٥/٣/٢٠٢٦"})
        EXPECT_TRUE(NamedDays(text).contain(QDate(2026, 3, 5))) << text;
    for (const char *text : {"", "5", "$500.50", "2026", "15.3.2026", "5.3.2025", "March 5, 2025", "6 March", "5 May",
                             "3-5 people", "5.3 kW", "marching 5 miles", "0151 5032026"})
        EXPECT_FALSE(NamedDays(text).contain(QDate(2026, 3, 5))) << text;
}

TEST(NamedDays, AreComparedAndCounted) {
    NamedDays days("Leeds, January 5, 2026: from March 5, 2026 (5 March!) to 7 March, after 5/5/2025");
    EXPECT_EQ(days.count(), 4);
    days.forgetUntil(QDate(2026, 1, 5));
    EXPECT_EQ(days.count(), 2);
    EXPECT_TRUE(days.share(NamedDays("7.3.2026")));
    EXPECT_FALSE(days.share(NamedDays("5.3.2027")) && !days.contain(QDate(2027, 3, 5)));
    EXPECT_FALSE(days.share(NamedDays("6 March")));
    EXPECT_EQ(NamedDays("Studio 54, March 99").count(), 0);
}
