#include "features/tours/domain/text_join.h"

#include <QRandomGenerator>
#include <QStringList>
#include <gtest/gtest.h>

namespace {

QString lines(const char *text) { return QString(text).replace(", ", "\n"); } // "a, b" on two lines

QString joined(const char *common, const char *mine, const char *theirs) {
    return joinedText(lines(common), lines(mine), lines(theirs)).replace('\n', ", ");
}

} // namespace

TEST(TextJoin, KeepsWhatBothWrote) {
    const struct {
        const char *what, *common, *mine, *theirs, *joined;
    } all[] = {
        {"each changed another line", "Van: Rome, Keys", "Van: Rome 9 am, Keys", "Van: Rome, Both keys, Call Ann",
         "Van: Rome 9 am, Both keys, Call Ann"},
        {"both changed the same line", "Van: Rome, Keys", "Van: Oslo, Keys", "Van: Kiel, Keys",
         "Van: Kiel, Van: Oslo, Keys"},
        {"both added at the end", "a", "a, b", "a, c", "a, b, c"},
        {"both added the same", "a", "a, b", "a, b", "a, b"},
        {"one added more of the same", "a", "a, b", "a, b, c", "a, b, c"},
        {"paragraphs stay apart", "a", "a, , b", "a, , c", "a, , b, , c"},
        {"one removed a line, the other changed the next", "a, b, c", "a, c", "a, b, d", "a, d"},
        {"one emptied it, the other wrote", "a", "", "a, b", "b"},
        {"both began it", "", "a", "b", "a, b"},
        {"a line that occurs twice", "x, a, x, b", "x, a, x, b, x", "x, b", "x, b, x"},
    };
    for (const auto &c : all) {
        EXPECT_EQ(joined(c.common, c.mine, c.theirs), c.joined) << c.what;
        EXPECT_EQ(joined(c.common, c.theirs, c.mine), c.joined) << "joined by the other: " << c.what;
        EXPECT_EQ(joined(c.common, c.joined, c.theirs), c.joined) << "joined again: " << c.what;
    }
}

TEST(TextJoin, IsTheSameForBothAndLosesNoLine) {
    QRandomGenerator random(7);
    const auto edited = [&random](QStringList text, const QString &who) {
        for (int edit = 1 + random.bounded(4); edit > 0; --edit) {
            const int place = random.bounded(int(text.size()) + 1);
            if (place < text.size() && random.bounded(2)) text.removeAt(place);
            text.insert(std::min<qsizetype>(place, text.size()), random.bounded(4) ? who + QString::number(edit) : "");
        }
        return text;
    };
    for (int round = 0; round < 2000; ++round) {
        QStringList common;
        for (int line = random.bounded(8); line > 0; --line) common << QString::number(random.bounded(5));
        const QStringList mine = edited(common, "m"), theirs = edited(common, "t");
        const QString text = joinedText(common.join('\n'), mine.join('\n'), theirs.join('\n'));
        ASSERT_EQ(text, joinedText(common.join('\n'), theirs.join('\n'), mine.join('\n'))) << round;
        const QStringList all = text.split('\n');
        for (const QString &line : mine + theirs)
            ASSERT_TRUE(all.contains(line) || common.contains(line) || line.isEmpty()) << round << qPrintable(line);
    }
}

TEST(TextJoin, TakesLongTexts) {
    QStringList common;
    for (int line = 0; line < 20'000; ++line) common << QString::number(line);
    QStringList mine = common, theirs = common;
    std::reverse(mine.begin(), mine.end());
    theirs[100] = "new";
    const QString text = joinedText(common.join('\n'), mine.join('\n'), theirs.join('\n'));
    EXPECT_TRUE(text.split('\n').contains("new") && text.endsWith("\n1\n0"));
}
