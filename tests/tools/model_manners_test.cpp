#include "local_service/model_manners.h"

#include "core/services/ai_api.h"

#include <gtest/gtest.h>

using namespace local_service;

TEST(ModelMannersTest, AnAnswerLooksDifferentEachTimeAndSaysTheSame) {
    const QString list = R"([{"id":"a","capacity":640},{"id":"b","capacity":"N/A"}])";
    QSet<QString> answers;
    for (int i = 0; i < 40; ++i) {
        const QString prompt = "Prompt " + QString::number(i),
                      answer = asModelsWrite("```json\n" + list + "\n```", prompt);
        EXPECT_EQ(answer, asModelsWrite("```json\n" + list + "\n```", prompt));
        EXPECT_EQ(decodeJsonResponse(answer), Json::parse(list)) << answer;
        answers << answer;
    }
    EXPECT_GT(answers.size(), 10);
    EXPECT_EQ(asModelsWrite("A press release", "Prompt"), "A press release");
}

TEST(ModelMannersTest, WritesContactsInItsOwnWay) {
    const QString list = R"({"venues":[{"id":"a","email":"jo@club.invalid"},{"id":"b","email":"N/A"}]})";
    QSet<QString> written;
    for (int i = 0; i < 200; ++i) {
        const Json answer = decodeJsonResponse(asModelsWrite("```json\n" + list + "\n```", QString::number(i)));
        const Json::List venues = answer.isList() ? answer.list() : answer[u"venues"].list();
        written << (answer.isList() ? "a list" : "an object") << QString("%1 venues").arg(venues.size());
        for (const Json &venue : venues) written << venue[u"email"].toString();
    }
    EXPECT_EQ(written, QSet<QString>({"a list", "an object", "1 venues", "2 venues", "N/A", "jo@club.invalid",
                                      "Jo@club.invalid", "mailto:jo@club.invalid", "<jo@club.invalid>"}));
}
