#pragma once
// Sends a request again that failed because of the connection, as soon as the machine has a network: up to three times and
// until its time is over.
#include "core/http/http_client.h"
#include "core/platform/connectivity.h"

class ConnectionRetryInterceptor : public FailureInterceptor {
public:
    using Condition = std::function<bool(const HttpRequest &)>;
    // mayRepeat is asked after the wait.
    ConnectionRetryInterceptor(HttpClient &client, std::shared_ptr<Connectivity> connectivity,
                               Condition mayRepeat = {});
    Task<HttpAnswer> onError(HttpFailure failure) override;

private:
    bool isWorthRepeating(const HttpFailure &failure) const;
    Task<> waitForConnection(HttpRequest request);

    HttpClient &client;
    const std::shared_ptr<Connectivity> connectivity;
    const Condition mayRepeat;
};
