#include "local_service/ai_answers.h"
#include "local_service/handlers.h"
#include "local_service/model_manners.h"

namespace local_service {

namespace {

constexpr qsizetype longestPart = 2000;

} // namespace

Reply askModel(Call &call) {
    const QString prompt = call.request.json()[u"prompt"].toString();
    if (prompt.isEmpty())
        return JsonObject{
            {"error", JsonObject{{"code", 400}, {"message", "The prompt is empty."}, {"status", "INVALID_ARGUMENT"}}}};
    const QString text = asModelsWrite(aiAnswer(prompt), prompt);
    Json::List parts; // a long text comes in several
    for (qsizetype at = 0; at == 0 || at < text.size(); at += longestPart)
        parts << JsonObject{{"text", text.mid(at, longestPart)}};
    const Json candidate = JsonObject{
        {"content", JsonObject{{"parts", parts}, {"role", "model"}}}, {"finishReason", "STOP"}, {"index", 0}};
    return JsonObject{{"candidates", Json::List{candidate}}};
}

} // namespace local_service
