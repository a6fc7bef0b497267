#include "features/shared/widgets/editor_color_picker_dialog.h"

#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/widgets/delta_edit.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class EditorColorPickerTest : public testing::Test {
protected:
    QWidget page;
    DeltaEdit *edit = new DeltaEdit(TemplateVariables({}), &page);

    EditorColorPickerTest() {
        page.resize(800, 700);
        page.show();
        page.activateWindow();
        edit->setDelta(readStored("<p><span style='color: #00ff00'>ab</span></p>"));
        edit->selectAll();
        runPending();
    }
    Task<> open(bool isBackground = false) {
        Task<> closed = showEditorColorPicker(&page, edit, isBackground);
        runPending();
        return closed;
    }
    void click(const QString &name) {
        auto *button = findShown<QAbstractButton>(page, name);
        ASSERT_TRUE(button) << qPrintable(name);
        QTest::mouseClick(button, Qt::LeftButton);
    }
    QLineEdit &entry() { return *page.findChild<QLineEdit *>(); }
    std::string html() const { return htmlOf(edit->delta()).toStdString(); }
};

TEST_F(EditorColorPickerTest, AppliesTheEntryWhenItIsCompleteElseTheChosenColor) {
    const std::tuple<const char *, const char *> cases[] = {
        {"", "#000000"},    {"ff0000", "#ff0000"}, {"#ff0000 ", "#ff0000"},
        {"f00", "#000000"}, {"zzzzzz", "#000000"}, {"800000ff", "rgba(0, 0, 255, 0.502)"}};
    for (const auto &[typed, color] : cases) {
        const Task<> closed = open();
        if (*typed) entry().setText(typed);
        click("Ok");
        runPending();
        EXPECT_TRUE(closed.ready());
        EXPECT_EQ(html(), "<p><span style=\"color: " + std::string(color) + "\">ab</span></p>") << typed;
    }
}

TEST_F(EditorColorPickerTest, PalettesAndEnterChooseWithoutClosing) {
    const Task<> closed = open(true);
    click("Blue");
    EXPECT_EQ(entry().text(), "2196F3");
    screenshot("color-picker", page, {{800, 700}, {400, 700}});
    click("Blue 900");
    EXPECT_EQ(entry().text(), "0D47A1");
    click("Color");
    screenshot("color-picker-accents", page, {{800, 700}});
    click("#34D399");
    EXPECT_EQ(entry().text(), "34D399");
    entry().setText("ff0000");
    QTest::keyClick(&entry(), Qt::Key_Return);
    EXPECT_EQ(entry().text(), "FF0000");
    EXPECT_FALSE(closed.ready());
    click("Ok");
    EXPECT_EQ(html(), "<p><span style=\"color: #00ff00; background-color: #FF0000\">ab</span></p>");
}

TEST_F(EditorColorPickerTest, ClearsAndLeavesAlone) {
    const Task<> dismissed = open();
    entry().setText("ff0000");
    QTest::keyClick(&entry(), Qt::Key_Escape);
    runPending();
    EXPECT_TRUE(dismissed.ready());
    EXPECT_EQ(html(), "<p><span style=\"color: #00ff00\">ab</span></p>");
    (void)open();
    click("Clear");
    EXPECT_EQ(html(), "<p>ab</p>");
}

} // namespace
