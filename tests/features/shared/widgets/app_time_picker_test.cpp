#include "features/shared/widgets/app_time_picker.h"

#include "support/dialog_fixture.h"

namespace {

class TimePickerTest : public DialogFixture {};

TEST_F(TimePickerTest, ATimeIsTypedWithOrWithoutHalvesOfTheDay) {
    const struct {
        QTime shown;
        const char *typed;
        QTime meant;
    } cases[]{
        {QTime(9, 5), "1430", QTime(14, 30)},    {QTime(9, 5), "2000", QTime(20, 0)},
        {QTime(9, 5), "230", QTime(2, 30)},      {QTime(17, 5), "230", QTime(14, 30)},
        {QTime(17, 5), "0445", QTime(16, 45)},   {QTime(17, 5), "0015", QTime(0, 15)},
        {QTime(9, 5), "12", QTime(0, 5)},        {QTime(17, 5), "1215", QTime(12, 15)},
        {QTime(9, 5), "14:30", QTime(14, 30)},   {QTime(9, 5), "230pm", QTime(14, 30)},
        {QTime(17, 5), "9.15 am", QTime(9, 15)}, {QTime(9, 5), "7", QTime(7, 5)},
        {QTime(9, 5), "۱۹۳۰", QTime(19, 30)},    {QTime(9, 5), "٩:٤٥", QTime(9, 45)},
    };
    for (const auto &[shown, typed, meant] : cases) {
        const auto time = AppTimePicker::pickTime(&window, shown);
        runPending();
        ASSERT_TRUE(field("Time"));
        for (const QChar key : QString(typed))
            QTest::sendKeyEvent(QTest::Click, field("Time"), Qt::Key_unknown, key, Qt::NoModifier);
        press("OK");
        EXPECT_EQ(resultOf(time), meant) << typed << " at " << shown.toString().toStdString();
    }
}

} // namespace
