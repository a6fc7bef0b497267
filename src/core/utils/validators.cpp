#include "core/utils/validators.h"

#include <QRegularExpression>

bool isValidEmail(const QString &text) {
    static const QRegularExpression address(QRegularExpression::anchoredPattern(
        R"([a-zA-Z0-9.!#$%&'*+/=?^_`{|}~-]+@[a-zA-Z0-9](?:[a-zA-Z0-9-]{0,61}[a-zA-Z0-9])?)"
        R"((?:\.[a-zA-Z0-9](?:[a-zA-Z0-9-]{0,61}[a-zA-Z0-9])?)*)"));
    return address.match(text).hasMatch();
}

QString validateEmail(const QString &text) {
    return text.isEmpty() || isValidEmail(text) ? QString() : "Invalid email format";
}
