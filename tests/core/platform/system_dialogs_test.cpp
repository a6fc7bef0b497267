#include "core/platform/file_dialogs.h"
#include "core/platform/platform_error.h"
#include "core/platform/printing.h"
#include "support/run_loop.h"

#include <QApplication>
#include <QFileDialog>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

template<class Dialog> Dialog *open() {
    for (QWidget *window : QApplication::topLevelWidgets())
        if (auto *dialog = qobject_cast<Dialog *>(window); dialog && dialog->isVisible()) return dialog;
    throw std::runtime_error("no such dialog is open");
}

// Marks dialogs as Qt does where the desktop's own one is shown in their place.
struct DesktopWithDialogs final : QObject {
    DesktopWithDialogs() { qApp->installEventFilter(this); }
    bool eventFilter(QObject *object, QEvent *event) override {
        auto *dialog = event->type() == QEvent::Show ? qobject_cast<QFileDialog *>(object) : nullptr;
        if (dialog) dialog->setAttribute(Qt::WA_DontShowOnScreen);
        return false;
    }
};

class SystemDialogsTest : public testing::Test {
protected:
    Scope scope;
    const QTemporaryDir folder;

    void choose(const QStringList &names) {
        auto *dialog = open<QFileDialog>();
        dialog->setDirectory(folder.path());
        QStringList quoted;
        for (const QString &name : names) quoted << '"' + name + '"';
        dialog->findChild<QLineEdit *>()->setText(names.size() == 1 ? names.first() : quoted.join(' '));
        static_cast<QDialog *>(dialog)->accept();
    }
    void make(const QString &name) const { ASSERT_TRUE(QFile(folder.filePath(name)).open(QIODevice::WriteOnly)); }
};

TEST_F(SystemDialogsTest, ASavedFileGetsItsExtension) {
    const auto dialogs = scope.read(fileDialogsProvider);
    const SaveDialog what{.title = "Save PDF As...", .name = "Invoice-7.pdf", .extension = "pdf"};
    auto chosen = dialogs->save(what);
    EXPECT_EQ(open<QFileDialog>()->windowTitle(), "Save PDF As...");
    EXPECT_EQ(QFileInfo(open<QFileDialog>()->selectedFiles().value(0)).fileName(), "Invoice-7.pdf");
    choose({"report"});
    EXPECT_EQ(resultOf(chosen), folder.filePath("report.pdf"));

    auto cancelled = dialogs->save(what);
    EXPECT_EQ(open<QFileDialog>()->directory(), QDir(folder.path())); // where the user was last
    open<QFileDialog>()->reject();
    EXPECT_EQ(resultOf(cancelled), std::nullopt);
}

TEST_F(SystemDialogsTest, NoFileIsReplacedThatNobodyWasAskedAbout) {
    const DesktopWithDialogs desktop;
    QWidget window;
    window.show();
    for (const QString name : {"Plan", "Tour v1.2"}) {
        window.activateWindow();
        ASSERT_TRUE(runUntil([&window] { return window.isActiveWindow(); }));
        make(name + ".pdf");
        const auto chosen =
            scope.read(fileDialogsProvider)->save({.title = "Save", .name = "a.pdf", .extension = "pdf"});
        choose({name});
        EXPECT_EQ(open<QFileDialog>()->selectedFiles(), QStringList(folder.filePath(name + ".pdf")));
        EXPECT_EQ(open<QFileDialog>()->parentWidget(), &window);
        open<QFileDialog>()->reject();
        EXPECT_EQ(resultOf(chosen), std::nullopt);
    }
}

TEST_F(SystemDialogsTest, OneOrSeveralFilesAreOpened) {
    make("a.csv");
    make("b.csv");
    const auto dialogs = scope.read(fileDialogsProvider);
    const auto one = dialogs->openOne({.title = "Import", .extensions = {"csv"}});
    EXPECT_EQ(open<QFileDialog>()->nameFilters(), QStringList("CSV (*.csv *.CSV)")) << "GTK's dialog tells them apart";
    choose({"b.csv"});
    EXPECT_EQ(resultOf(one), folder.filePath("b.csv"));
    const auto several = dialogs->openSeveral({.title = "Attach"});
    choose({"a.csv", "b.csv"});
    EXPECT_EQ(resultOf(several), QStringList({folder.filePath("a.csv"), folder.filePath("b.csv")}));
}

TEST_F(SystemDialogsTest, TheNextDialogOpensWhereTheLastFileLies) {
    make("a.csv");
    const auto dialogs = scope.read(fileDialogsProvider);
    const auto chosen = dialogs->openOne({.title = "Import"});
    open<QFileDialog>()->setDirectory(QDir::rootPath());
    open<QFileDialog>()->findChild<QLineEdit *>()->setText(folder.filePath("a.csv"));
    static_cast<QDialog *>(open<QFileDialog>())->accept();
    EXPECT_EQ(resultOf(chosen), folder.filePath("a.csv"));

    const auto next = dialogs->save({.title = "Save", .name = "a.pdf", .extension = "pdf"});
    EXPECT_EQ(open<QFileDialog>()->directory(), QDir(folder.path()));
    open<QFileDialog>()->reject();
    EXPECT_EQ(resultOf(next), std::nullopt);
}

TEST_F(SystemDialogsTest, AWindowThatClosesTakesItsDialogAlong) {
    QWidget window;
    window.show();
    window.activateWindow();
    const auto chosen = scope.read(fileDialogsProvider)->openOne({.title = "Import"});
    delete open<QFileDialog>();
    EXPECT_EQ(resultOf(chosen), std::nullopt);
}

TEST_F(SystemDialogsTest, NothingIsPrintedWhenTheUserCancels) {
    const auto cancelled = printThroughDialog("Tour Plan - North", "%PDF-1.7");
    EXPECT_EQ(open<QPrintDialog>()->printer()->docName(), "Tour Plan - North");
    open<QPrintDialog>()->reject();
    EXPECT_FALSE(resultOf(cancelled));
    if (QPrinterInfo::availablePrinterNames().isEmpty())
        EXPECT_THROW(resultOf(scope.read(printingProvider)->print("Tour Plan - North", "%PDF-1.7")), PlatformError);
}

} // namespace
