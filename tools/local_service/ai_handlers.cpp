#include "local_service/ai_answers.h"
#include "local_service/handlers.h"

namespace local_service {

Reply askModel(Call &call) {
    const QString prompt = call.request.json()[u"prompt"].toString();
    if (prompt.isEmpty())
        return JsonObject{
            {"error", JsonObject{{"code", 400}, {"message", "The prompt is empty."}, {"status", "INVALID_ARGUMENT"}}}};
    const Json part = JsonObject{{"text", aiAnswer(prompt)}};
    const Json candidate = JsonObject{{"content", JsonObject{{"parts", Json::List{part}}, {"role", "model"}}},
                                      {"finishReason", "STOP"},
                                      {"index", 0}};
    return JsonObject{{"candidates", Json::List{candidate}}};
}

} // namespace local_service
