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
