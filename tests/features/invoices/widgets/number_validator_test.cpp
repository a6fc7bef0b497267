#include "features/invoices/widgets/number_validator.h"

#include <QLineEdit>
#include <QTest>
#include <gtest/gtest.h>

TEST(NumberValidator, LetsNumbersBeTypedAndPasted) {
    const std::tuple<const char *, const char *, const char *> cases[] = {
        // what comes, typed key by key, pasted at once
        {"1250,50", "1250,50", "1250,50"},
        {"1,250.50", "1,250.50", "1,250.50"},
        {"1,250,000", "1,250,000", "1,250,000"},
        {"$ 1 250", "1250", "1250"},
        {"12.505", "12.50", ""},
        {"-5", "5", ""},
        {"12,,5", "12,5", ""},
        {"1.250,50", "1.25", "1.250,50"},
        {"1e9", "19", ""},
    };
    for (const auto &[text, typed, pasted] : cases) {
        QLineEdit field;
        field.setValidator(new NumberValidator(NumberKind::Sum, &field, 2));
        QTest::keyClicks(&field, text);
        EXPECT_EQ(field.text(), typed) << text;
        field.clear();
        field.insert(text);
        EXPECT_EQ(field.text(), pasted) << text;
    }
}
