#include "core/widgets/whole_number.h"

#include <QLineEdit>
#include <QtTest>
#include <gtest/gtest.h>

TEST(WholeNumber, IsTypedInTheDigitsOfAnyScript) {
    QLineEdit field;
    keepToWholeNumber(&field, 4);
    for (const QString &typed : {QString("250"), QString("٢٥٠"), QString("۲۵۰"), QString("２５０"), QString("𝟚𝟝𝟘")}) {
        field.clear();
        field.insert(typed);
        EXPECT_EQ(field.text(), "250") << typed;
    }
    field.setCursorPosition(1);
    field.insert("٩");
    EXPECT_EQ(field.text(), "2950");
    EXPECT_EQ(field.cursorPosition(), 2);
    for (const char *refused : {"1", "x", "-", "."}) field.insert(refused);
    EXPECT_EQ(field.text(), "2950");
}
