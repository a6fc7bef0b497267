#include "core/widgets/tool_tip.h"

#include "support/run_loop.h"
#include "support/shown.h"

#include <QApplication>
#include <QLabel>
#include <QToolTip>
#include <gtest/gtest.h>

namespace {

class ToolTipTest : public testing::Test {
protected:
    ToolTipTest() {
        widget.resize(100, 100);
        widget.show();
    }
    ~ToolTipTest() override {
        QToolTip::hideText();
        runPending();
    }
    const QLabel *shown(const QString &text) {
        setPlainToolTip(&widget, text);
        toolTipOf(widget);
        for (const QWidget *each : QApplication::topLevelWidgets())
            if (each->inherits("QTipLabel") && each->isVisible()) return qobject_cast<const QLabel *>(each);
        return nullptr;
    }

    QWidget widget;
};

TEST_F(ToolTipTest, ShowsMarkupLetterByLetter) {
    const QLabel *plain = shown("Summer Tour");
    ASSERT_TRUE(plain);
    const int height = plain->height();
    const QLabel *marked = shown("Summer <img src='/dev/null' width=900 height=900>");
    ASSERT_TRUE(marked);
    EXPECT_EQ(marked->height(), height) << "no picture is laid out";
    EXPECT_GT(marked->width(), 200) << "the markup can be read";
}

TEST_F(ToolTipTest, LeavesMostOfTheScreenFree) {
    for (const QString &name : {QString(100'000, 'x'), QString("<b>").repeated(30'000), QString("a\n").repeated(5000),
                                QString("Summer ").repeated(20'000)}) {
        const QLabel *tip = shown(name);
        ASSERT_TRUE(tip) << name.left(10);
        EXPECT_LE(tip->width(), 520) << name.left(10);
        EXPECT_LE(tip->height(), 240) << name.left(10);
    }
}

} // namespace
