#include "features/shared/domain/web_load_error.h"

#include <QSet>

bool isAbortedLoad(int code, const QString &message) {
    static const QSet<int> abortCodes{-999, -3, -2147019873};
    return abortCodes.contains(code) || message.contains("abort", Qt::CaseInsensitive) ||
           message.contains("cancel", Qt::CaseInsensitive);
}

QString receivedErrorText(const QString &description) {
    return description.isEmpty() ? QString("Failed to connect. Please check your internet connection.")
                                 : "Error: " + description;
}

QString loadErrorText(int code, const QString &message) {
    return QStringLiteral("Failed to load page: %1 (Error %2)").arg(message).arg(code);
}
