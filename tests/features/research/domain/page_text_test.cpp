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

TEST(PageText, DecodesAsThePageSays) {
    struct Case {
        const char *what;
        QByteArray body, type, text;
    };
    const Case cases[] = {
        {"the header holds over the page", "<meta charset=utf-8>\xb1", "text/html; charset=ISO-8859-2", "ą"},
        {"the page's own name", "<meta charset=\"windows-1250\">\x9c", "text/html", "ś"},
        {"the older form", "<META http-equiv=Content-Type content='text/html; charset=Shift_JIS'>\x8a\xa5", "", "冠"},
        {"a name that nobody knows", "<meta charset=klingon>é", "text/html; charset=", "é"},
        {"valid UTF-8", "é", "text/html", "é"},
        {"else Latin-1", "caf\xe9", "text/html", "café"},
    };
    for (const auto &[what, body, type, text] : cases)
        EXPECT_TRUE(decodePage(body, type).endsWith(QString::fromUtf8(text)))
            << what << ": " << qUtf8Printable(decodePage(body, type));
}
