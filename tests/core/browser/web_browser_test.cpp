// With the real browser, which tools/setup installs.
#include "core/browser/web_browser.h"

#include "support/browser_witness.h"
#include "support/page_server.h"
#include "support/run_loop.h"

#include <QProcess>

#include <gtest/gtest.h>

#include <csignal>

using namespace std::chrono_literals;

namespace {

class WebBrowserTest : public testing::Test {
protected:
    VisitedPage visit(const QString &address, const QString &selector = "body") {
        return resultOf(browser.visit({.address = address, .selector = selector, .patience = 60s}));
    }
    static QString profiles(qint64 owner = getpid()) {
        return QDir(browserOfThisMachine().folder)
            .entryList({QString("browser-%1-*").arg(owner)}, QDir::Dirs)
            .join(' ');
    }

    PageServer site;
    WebBrowser browser{{.program = &browserOfThisMachine, .clock = std::make_shared<Clock>(), .idleTime = 100ms}};
};

} // namespace

TEST_F(WebBrowserTest, ReadsPagesAsTheyAreOnceTheyAreBuilt) {
    const auto held = browser.hold();
    site.answers["/late"] = {.body =
                                 "<script>alert(1); setTimeout(() => document.write('<p id=late>late'), 300)</script>"};
    site.answers["/script"] = {.body = "<script>location = '/late'</script>"};
    site.answers["/moved"] = {.status = "302 Found", .headers = "Location: /script\r\n"};
    site.answers["/text"] = {.body = "late", .type = "text/plain"};
    site.answers["/windows"] = {.body = "<script>open('/late'); open('/late')</script>late"};
    site.answers["/hidden"] = {.body = "<b style='unicode-bidi: bidi-override; direction: rtl'>etis.bulc@oj</b>"};
    const struct {
        const char *path, *selector;
        int status;
        const char *type, *text;
    } cases[] = {{"/late", "#late", 200, "text/html", "<p id=\"late\">late</p>"},
                 {"/moved", "#late", 200, "text/html", "<p id=\"late\">late</p>"},
                 {"/missing", "h1", 404, "text/html", "Not found"},
                 {"/text", "body", 200, "text/plain", "late"},
                 {"/hidden", "b", 200, "text/html", ">jo@club.site<"},
                 {"/windows", "body", 200, "text/html", "late"}};
    for (const auto &[path, selector, status, type, text] : cases) {
        const VisitedPage page = visit(site.address(path), selector);
        EXPECT_EQ(page.status, status) << path;
        EXPECT_EQ(page.type, type) << path;
        EXPECT_TRUE(page.html.contains(text)) << path << ": " << page.html.toStdString();
    }
}

TEST_F(WebBrowserTest, GivesNothingWhereThereIsNoPage) {
    const auto held = browser.hold();
    site.answers["/archive"] = {.body = "PK", .type = "application/zip"};
    site.answers["/loop"] = {.body = "<p>x<script>for (;;) {}</script>"};
    for (const QString &address :
         {site.address("/archive"), QString("http://127.0.0.1:1/"), QString("file:///etc/hostname")})
        EXPECT_THROW(visit(address), BrowserFailure) << address;
    site.answers["/long"] = {.body = "<p><!--" + QByteArray(5'000'000, 'x') + "-->"};
    EXPECT_TRUE(visit(site.address("/long")).html.isEmpty());
    EXPECT_THROW(resultOf(browser.visit({.address = site.address("/loop"), .selector = "p", .patience = 1s})),
                 BrowserSilence);
    site.answers["/next"] = {.body = "<p>next"};
    EXPECT_EQ(visit(site.address("/next")).status, 200);
}

TEST_F(WebBrowserTest, StopsLoadingWhatHasNoEnd) {
    site.answers["/part"] = {.body = QByteArray(5'000'000, 'x')};
    const QByteArray load = "<p>x<script>(async () => { for (;;) await (await fetch('/part')).arrayBuffer(); })()"
                            ".catch(() => document.write('<p id=over>'))</script>";
    site.answers["/"] = {.body = load};
    EXPECT_TRUE(visit(site.address("/"), "#over").html.contains("id=\"over\""));
    EXPECT_LT(site.requests.size(), 20);
}

TEST_F(WebBrowserTest, IsClosedWhenTheLastLetsGo) {
    site.answers["/"] = {.body = "<p>x"};
    auto first = browser.hold();
    visit(site.address("/"));
    auto second = browser.hold();
    const BrowserWitness witness(getpid());
    EXPECT_GT(witness.running(), 1);
    first.reset();
    EXPECT_GT(witness.running(), 1);
    second.reset();
    EXPECT_TRUE(runUntil([&] { return witness.running() == 0 && profiles().isEmpty(); })) << profiles();
    EXPECT_EQ(visit(site.address("/")).status, 200); // without a hold of one's own
}

TEST_F(WebBrowserTest, OneThatIsNoLongerWantedWhileItStartsIsClosed) {
    {
        WebBrowser brief{{.program = &browserOfThisMachine, .clock = std::make_shared<Clock>()}};
        const auto held = brief.hold();
    }
    EXPECT_TRUE(runUntil([] { return profiles().isEmpty(); })) << profiles();
}

TEST_F(WebBrowserTest, StartsAgainAfterACrash) {
    site.answers["/endless"] = {.body = "<p>x", .endless = true};
    site.answers["/"] = {.body = "<p>x"};
    const auto held = browser.hold();
    const auto reading = browser.visit({.address = site.address("/endless"), .selector = "p"});
    ASSERT_TRUE(runUntil([this] { return !site.requests.isEmpty(); }));
    const BrowserWitness witness(getpid());
    for (const qint64 process : witness.processes()) ::kill(pid_t(process), SIGKILL);
    EXPECT_THROW(resultOf(reading), BrowserFailure);
    EXPECT_EQ(visit(site.address("/")).status, 200);
}

TEST_F(WebBrowserTest, FailsWithoutABrowser) {
    for (const char *path : {"", "/nowhere/chromium", "/bin/false", "/bin/cat"}) {
        WebBrowser none{
            {.program = [path] { return BrowserProgram{.path = path}; }, .clock = std::make_shared<Clock>()}};
        EXPECT_FALSE(resultOf(none.isReady())) << path;
        EXPECT_THROW(resultOf(none.visit({.address = site.address("/")})), BrowserFailure) << path;
    }
    EXPECT_TRUE(runUntil([] { return profiles().isEmpty(); })) << profiles();
}

TEST_F(WebBrowserTest, DoesNotStartWithoutASafePlaceForItsFiles) {
    const QTemporaryDir disk;
    const QDir files(disk.path());
    ASSERT_TRUE(files.mkpath("documents/tours") && files.mkdir("open") && files.mkdir("own"));
    ASSERT_TRUE(QFile::setPermissions(files.filePath("open"), QFile::Permissions(0x7077)));
    ASSERT_TRUE(QFile::link(files.filePath("own"), files.filePath("link")));
    const QString before = QDir::currentPath();
    QDir::setCurrent(files.filePath("documents")); // an empty path names it
    for (const QString &folder :
         {QString(), files.filePath("full disk/velquarin"), files.filePath("open"), files.filePath("link")}) {
        BrowserProgram program = browserOfThisMachine();
        program.folder = folder;
        WebBrowser none{{.program = [program] { return program; }, .clock = std::make_shared<Clock>()}};
        EXPECT_FALSE(resultOf(none.isReady())) << folder;
    }
    QThreadPool::globalInstance()->waitForDone();
    QDir::setCurrent(before);
    EXPECT_TRUE(files.exists("documents/tours"));
}

TEST_F(WebBrowserTest, LeavesNothingInTheFolderThatAllUsersShare) {
    const auto held = browser.hold();
    ASSERT_TRUE(resultOf(browser.isReady()));
    const QDir profile(browserOfThisMachine().folder + '/' + profiles());
    EXPECT_TRUE(runUntil([&] { return !profile.entryList({"org.chromium.*"}).isEmpty(); }, 10s));
}

// Run by the next test as a program of its own.
TEST_F(WebBrowserTest, DISABLED_StaysOpen) {
    const auto held = browser.hold();
    ASSERT_TRUE(resultOf(browser.isReady()));
    std::puts("open");
    std::fflush(stdout);
    (void)runUntil([] { return false; });
}

TEST_F(WebBrowserTest, NoProcessOutlivesAKilledProgram) {
    QProcess program;
    program.start(QCoreApplication::applicationFilePath(),
                  {"--gtest_also_run_disabled_tests", "--gtest_filter=WebBrowserTest.DISABLED_StaysOpen"});
    QByteArray told;
    ASSERT_TRUE(runUntil([&] { return (told += program.readAllStandardOutput()).contains("\nopen\n"); }));
    const BrowserWitness witness(program.processId());
    EXPECT_GT(witness.running(), 1);
    const qint64 owner = program.processId();
    EXPECT_FALSE(profiles(owner).isEmpty());
    program.kill();
    program.waitForFinished();
    EXPECT_TRUE(runUntil([&] { return witness.running() == 0; }));
    const auto next = browser.hold(); // cleans up
    EXPECT_TRUE(runUntil([&] { return profiles(owner).isEmpty(); }));
}
