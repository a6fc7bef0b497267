#include "features/research/domain/page_text.h"

#include <gtest/gtest.h>

TEST(PageText, PatternsKnowEveryBlank) {
    const QString text = QString::fromUtf8("12\u00a0Market\u202fStreet\u3000LS1");
    EXPECT_TRUE(pagePattern("^\\d+\\sMarket\\sStreet").match(text).hasMatch());
    EXPECT_EQ(QString(text).remove(pagePattern("[^a-zA-Z\\s]")).size(), 17);
    EXPECT_TRUE(pagePattern("^\\[\\s\\]$").match(QString::fromUtf8("[\u00a0]")).hasMatch());
    EXPECT_FALSE(pagePattern("^\\\\s$").match("\\ ").hasMatch());
    EXPECT_FALSE(pagePattern("^\\w$").match(QString::fromUtf8("é")).hasMatch());
}
