#pragma once
// What the client of the web service throws besides plain errors. The message is meant for the user.
#include <QString>

#include <stdexcept>

// An answer of the web service or of the AI endpoint that cannot be used.
struct ApiException : std::runtime_error {
    explicit ApiException(const QString &message) : std::runtime_error(message.toStdString()), message(message) {}
    QString message;
};

// The AI endpoint stayed unavailable after its retries.
struct AiServiceUnavailableException : std::runtime_error {
    explicit AiServiceUnavailableException(const QString &message)
        : std::runtime_error(message.toStdString()), message(message) {}
    QString message;
};
