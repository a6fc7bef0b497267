#include "features/promotion/domain/press_contact.h"

#include "core/utils/typed_number.h"
#include "core/utils/validators.h"

#include <QRegularExpression>

QString problemWithEmail(const QString &text) {
    return text.isEmpty() || isValidEmail(text) ? QString() : "Please enter a valid email address";
}

QString problemWithPhone(const QString &text) {
    static const QRegularExpression number("^\\+[1-9]\\d{1,14}$"), separators("[\\s().-]");
    const bool isRight = text.isEmpty() || number.match(withLatinDigits(text).remove(separators)).hasMatch();
    return isRight ? QString() : "Please enter a valid phone number with country code";
}
