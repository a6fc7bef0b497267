#include "core/widgets/text_label.h"

#include "support/shown.h"

#include <QApplication>
#include <QToolTip>
#include <QVBoxLayout>
#include <gtest/gtest.h>

namespace {

constexpr auto sentence = "Hamburg, Berlin, Copenhagen and Stockholm in twelve days";

TEST(TextLabel, takesAsManyLinesAsItsWidthAsksFor) {
    const TextLabel free(sentence, {.size = 10, .lineHeight = 2});
    const int line = 20, whole = free.sizeHint().width();
    EXPECT_EQ(free.heightForWidth(whole), line);
    EXPECT_EQ(free.heightForWidth(whole * 6 / 10), 2 * line);
    EXPECT_GT(free.heightForWidth(whole / 5), 4 * line);
    EXPECT_EQ(free.heightForWidth(5) % line, 0) << "words break when nothing else fits";

    const TextLabel two(sentence, {.size = 10, .lineHeight = 2, .maxLines = 2});
    EXPECT_EQ(two.heightForWidth(whole / 5), 2 * line);
}

TEST(TextLabel, showsTheBeginningOfATextWithoutEnd) { // all of it would take minutes
    const TextLabel label(QString(1'000'000, 'x'));
    EXPECT_LT(label.heightForWidth(500), 200'000);
    const TextLabel lines(QString("x\n").repeated(200'000));
    EXPECT_LT(lines.sizeHint().height(), QWIDGETSIZE_MAX);
}

TEST(TextLabel, tellsTheWholeTextWhereItIsCut) {
    TextLabel label(sentence, {.maxLines = 1});
    const auto toolTipAt = [&label](int width) {
        label.resize(width, 20);
        return toolTipOf(label);
    };
    label.show();
    EXPECT_EQ(toolTipAt(label.sizeHint().width()), "");
    EXPECT_EQ(toolTipAt(100), sentence);
    QToolTip::hideText();
}

TEST(TextLabel, showsMarkupAsItIsWritten) {
    const TextLabel label("<b>Jane</b> <jane@venue.example>");
    EXPECT_GT(label.sizeHint().width(), TextLabel("Jane <jane@venue.example>").sizeHint().width());
}

TEST(TextLabel, eachTextKeepsItsOwnDirection) {
    const auto shown = [](const QString &text) {
        TextLabel label(text);
        label.resize(200, 30);
        return label.grab().toImage();
    };
    const QString rightToLeft = QString::fromUtf8("אבג 12!"), mark(QChar(0x200f));
    EXPECT_EQ(shown(rightToLeft), shown(mark + rightToLeft + mark)) << "its last sign stands at the left";
    EXPECT_NE(shown("+44 1632"), shown(mark + "+44 1632" + mark));
}

TEST(TextLabel, neverForcesItsRowToBeWide) {
    QWidget row;
    auto *layout = new QVBoxLayout(&row);
    layout->addWidget(new TextLabel(QString(500, 'x'), {.maxLines = 1}));
    layout->addWidget(new TextLabel(QString(500, 'x')));
    EXPECT_LT(row.minimumSizeHint().width(), 40);
}

} // namespace
