#include "core/http/public_gate.h"

#include "core/http/http_client.h"
#include "core/http/public_address.h"
#include "support/browser_witness.h"
#include "support/page_server.h"
#include "support/run_loop.h"

#include "core/browser/web_browser.h"

#include <QProcess>
#include <gtest/gtest.h>

#include <unistd.h>

using namespace std::chrono_literals;

TEST(PublicAddress, LiesOutsideOfThisMachineAndItsNetwork) {
    for (const char *address :
         {"93.184.216.34", "172.32.0.1", "198.18.0.7", "2606:2800:220:1:248:1893:25c8:1946", "::ffff:93.184.216.34"})
        EXPECT_TRUE(isPublicAddress(QHostAddress(address))) << address;
    for (const char *address : {"",
                                "0.0.0.0",
                                "0.1.2.3",
                                "10.1.2.3",
                                "100.100.100.200",
                                "127.0.0.1",
                                "127.9.9.9",
                                "169.254.169.254",
                                "172.16.0.1",
                                "192.168.1.1",
                                "224.0.0.251",
                                "255.255.255.255",
                                "::",
                                "::1",
                                "::127.0.0.1",
                                "::ffff:127.0.0.1",
                                "::ffff:a00:1",
                                "fd12::1",
                                "fe80::1",
                                "fe80::1%lo",
                                "ff02::1"})
        EXPECT_FALSE(isPublicAddress(QHostAddress(address))) << address;
    for (const QHostAddress &own : QNetworkInterface::allAddresses())
        EXPECT_FALSE(isPublicAddress(own)) << own.toString();
}

namespace {

// The site stands for a public one by its setting; every other name of this machine is a way around the gate.
class PublicGateTest : public testing::Test {
protected:
    PublicGateTest() {
        site.answers["/here"] = {.body = "<p>here"};
        site.answers["/secret"] = {.body = "<p>router"};
    }
    QStringList waysAround() const {
        QStringList ways;
        for (const char *host : {"localhost", "0.0.0.0", "0", "[::ffff:127.0.0.1]", "LOCALHOST."})
            ways << QString("http://%1:%2/secret").arg(host).arg(site.serverPort());
        return ways;
    }
    bool isBetrayed() const { return site.requests.contains("/secret"); }

    PageServer site;
    const PublicGate gate{{QUrl(site.address("/"))}};
};

} // namespace

TEST_F(PublicGateTest, APageLeadsNoRequestToThisMachine) {
    HttpClient http(gate.address());
    const auto get = [&](const QString &address) { return resultOf(http.send({.url = QUrl(address)})).body; };
    site.answers["/moved"] = {.status = "302 Found", .headers = "Location: /here\r\n"};
    EXPECT_EQ(get(site.address("/moved")), "<p>here");
    const QByteArray large(3'000'000, 'x');
    site.answers["/large"] = {.body = large};
    EXPECT_EQ(get(site.address("/large")), large);
    for (const QString &way : waysAround()) {
        site.answers["/trap"] = {.status = "302 Found", .headers = "Location: " + way.toUtf8() + "\r\n"};
        EXPECT_THROW(get(way), HttpFailure) << way;
        EXPECT_THROW(get(site.address("/trap")), HttpFailure) << way;
        EXPECT_FALSE(isBetrayed()) << way;
    }
}

TEST_F(PublicGateTest, APageLeadsNoBrowserToThisMachine) {
    BrowserProgram program = browserOfThisMachine();
    program.proxy = gate.address();
    WebBrowser browser{{.program = [program] { return program; }, .clock = std::make_shared<Clock>()}};
    const auto held = browser.hold();
    const auto visit = [&](const QString &address) {
        return resultOf(browser.visit({.address = address, .selector = "p", .patience = std::chrono::minutes(1)})).html;
    };
    EXPECT_TRUE(visit(site.address("/here")).contains("<p>here"));
    for (const QString &way : waysAround()) {
        site.answers["/trap"] = {.status = "302 Found", .headers = "Location: " + way.toUtf8() + "\r\n"};
        EXPECT_THROW(visit(site.address("/trap")), BrowserFailure) << way;
    }
    const QByteArray way = waysAround().first().toUtf8();
    site.answers["/script"] = {.body = "<script>location = '" + way + "'</script>"};
    site.answers["/frame"] = {.body = "<p><iframe src='" + way + "'></iframe><img src='" + way + "'>"};
    for (const char *path : {"/script", "/frame"}) EXPECT_FALSE(visit(site.address(path)).contains("router")) << path;
    EXPECT_FALSE(isBetrayed());
}

TEST_F(PublicGateTest, ConnectionsThatSayNothingSensibleEnd) {
    for (const QByteArray &words :
         {QByteArray("GET / HTTP/1.1\r\n\r\n"), QByteArray("\5\1\0\5\2\0\1\0\0\0\0\0\0", 13), QByteArray("\5\1")}) {
        QTcpSocket visitor;
        visitor.connectToHost("127.0.0.1", quint16(gate.address().port()));
        visitor.write(words);
        EXPECT_TRUE(runUntil([&] { return visitor.state() == QTcpSocket::UnconnectedState; }, 10s));
    }
}

TEST_F(PublicGateTest, AnotherUserOfTheMachineIsRefused) {
    if (getuid() != 0) GTEST_SKIP() << "only root can play another user";
    const QString proxy = gate.address().toString(), page = site.address("/here");
    for (const auto &[user, isTaken] : {std::pair(uid_t(65534), false), {0, true}}) {
        QProcess curl;
        curl.setChildProcessModifier([user = user] {
            if (setuid(user) != 0) _exit(0);
        });
        curl.start("curl", {"--silent", "--noproxy", "", "--proxy", proxy, page});
        ASSERT_TRUE(runUntil([&curl] { return curl.state() == QProcess::NotRunning; }));
        EXPECT_EQ(curl.exitCode() == 0, isTaken) << user;
    }
}
