#pragma once
// The AI endpoint: a prompt goes in, the language model's text comes out.
//
//     const auto plan = decodeJsonResponse(co_await scope.read(apiProvider<AiApi>)->performAiRequest(prompt));
#include "core/errors/api_exception.h"
#include "core/services/api_service.h"

class AiApi : public QObject {
public:
    explicit AiApi(std::shared_ptr<ApiService> api) : api(std::move(api)) {}

    // Empty when the model gave no text. Throws AiServiceUnavailableException when it stays overloaded.
    Task<QString> performAiRequest(QString prompt, std::stop_token stop = {});

    // What `read` makes of the text. A failure, also one that `read` throws, is logged behind "[API] fetchCapacities
    // error" and thrown.
    template<class Read>
    Task<std::invoke_result_t<Read, const QString &>> ask(QString complaint, QString prompt, std::stop_token stop,
                                                          Read read) {
        try {
            const QString answer = co_await performAiRequest(prompt, stop);
            co_return read(answer);
        } catch (const AiServiceUnavailableException &) {
            throw; // its retries are in the log
        } catch (const std::exception &failure) {
            ApiService::logApiError(complaint, failure);
            throw;
        }
    }

private:
    const std::shared_ptr<ApiService> api;
};

QString cleanJsonResponse(const QString &answer);              // what of it should be JSON
std::optional<Json> decodeJsonResponse(const QString &answer); // for everyone who asked for JSON

// For those who asked for an object. They throw ApiException.
JsonObject objectInResponse(const QString &answer);                  // also from a list of one
QString textInResponse(const JsonObject &response, QStringView key); // "N/A" when it tells nothing
// First and last name. A desk such as "Music Editor" has none.
std::pair<QString, QString> personInResponse(const JsonObject &response);
QString emailInResponse(const JsonObject &response, QStringView key, const QStringList &failed = {});

// The address alone of "jo@hall.uk (bookings)", else "N/A". Of several the first that isn't known to have failed.
QString emailAmongWords(const QString &text, const QStringList &failed = {});
