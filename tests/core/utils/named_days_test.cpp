#include "core/utils/named_days.h"

#include <gtest/gtest.h>

TEST(NamedDays, AreFoundHoweverTheyAreWritten) {
    for (const char *text :
         {"2026-03-05", "2026-03-04 to 2026-03-05", "5.3.2026", "Do., 05.03.26, 20 Uhr", "am 5.3. in Leeds",
          "5. 3. 2026", "03/05/2026", "05/03/26", "March 5, 2026", "Thursday, March 5th", "Mar 5", "5th of March",
          "5. März 2026", "5 mars", "5 de marzo de 2026", "4. und 5. Mär.", "٥/٣/٢٠٢٦"})
        EXPECT_TRUE(NamedDays(text).contain(QDate(2026, 3, 5))) << text;
    for (const char *text : {"", "5", "$500.50", "2026", "15.3.2026", "5.3.2025", "March 5, 2025", "6 March", "5 May",
                             "3-5 people", "5.3 kW", "marching 5 miles", "0151 5032026"})
        EXPECT_FALSE(NamedDays(text).contain(QDate(2026, 3, 5))) << text;
}
