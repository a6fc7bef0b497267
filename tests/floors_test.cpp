// An include points down the floors of the house or stays on its floor, so that each can be understood without those
// above.
#include <gtest/gtest.h>

namespace {

const std::pair<const char *, int> floors[] = {
    {"core/(state|async|values|http|platform|log)/", 0},
    {"features/\\w+/domain/|shared/domain/|core/(errors|utils)/", 1},
    {"core/services/", 2},
    {"features/\\w+/data/", 3},
    {"features/\\w+/(application|providers)/|core/providers/", 4},
    {"features/\\w+/(presentation|widgets)/|core/(widgets|theme)/|web_view_module/", 5},
    {"app/|main\\.cpp", 6},
};

std::optional<int> floorOf(const QString &path) {
    for (const auto &[folders, floor] : floors)
        if (QRegularExpression(QString("^(%1)").arg(folders)).match(path).hasMatch()) return floor;
    return {};
}

// f(path from src/, text) for each source file
template<class F> void forEachSource(F f) {
    const QDir src(SOURCE_DIR "/src");
    QDirIterator files(src.path(), {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        QFile file(files.next());
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        f(src.relativeFilePath(file.fileName()), QString::fromUtf8(file.readAll()));
    }
}

} // namespace

TEST(Floors, NoIncludeRunsUp) {
    const QRegularExpression include("^\\s*#\\s*include\\s*\"([^\"]+/[^\"]+)\"", QRegularExpression::MultilineOption);
    int includes = 0;
    forEachSource([&](const QString &path, const QString &text) {
        if (path == "precompiled.h") return;
        const auto floor = floorOf(path);
        ASSERT_TRUE(floor) << "src/" << path << " stands on no floor; see the table in tests/floors_test.cpp";
        for (const auto &match : include.globalMatch(text)) {
            ++includes;
            EXPECT_LE(floorOf(match.captured(1)).value_or(99), *floor)
                << "src/" << path << " includes " << match.captured(1);
        }
    });
    EXPECT_GT(includes, 10);
}

TEST(Floors, NoDialogStopsTheEventLoop) {
    const QRegularExpression nestedLoop("(?:->|\\.)exec\\(|QMessageBox::(question|information|warning|critical)\\(|"
                                        "QInputDialog::get|QFileDialog::get(Open|Save|Existing)");
    forEachSource([&](const QString &path, const QString &text) {
        const auto match = nestedLoop.match(text);
        EXPECT_FALSE(match.hasMatch()) << "src/" << path << " calls " << match.captured()
                                       << "...: inside its own loop no state change reaches the screen; use open()";
    });
}
