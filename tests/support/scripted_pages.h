#pragma once
// Plays public web pages for those who read them. Nothing waits.
//     pages->answers["https://gigs.invalid/venues/7"] = "<h1>Blue Room</h1>";
//     EXPECT_EQ(pages->requests, QStringList("https://gigs.invalid/venues/7"));
#include "features/research/data/page_source.h"

#include <QHash>
#include <QStringList>

class ScriptedPages : public PageSource {
public:
    QHash<QString, QString> answers; // by address; every other page is missing
    QStringList requests;            // each address in turn
    const char *waitedFor = "";      // by the last one
    QList<std::pair<std::chrono::milliseconds, std::chrono::milliseconds>> delays;  // lower and upper bound
    std::function<void(const QString &address)> onRequest = [](const QString &) {}; // to stop the run, say

    Task<std::optional<QString>> fetchPageContent(PageFetch request) override {
        if (request.stop.stop_requested()) co_return {};
        requests.append(request.address);
        waitedFor = request.waitForSelector;
        onRequest(request.address);
        const auto found = answers.constFind(request.address);
        if (found == answers.cend()) co_return {};
        co_return *found;
    }
    Task<bool> randomDelay(std::chrono::milliseconds upper, std::chrono::milliseconds lower,
                           std::stop_token stop) override {
        delays.append({lower, upper});
        co_return !stop.stop_requested();
    }
};
