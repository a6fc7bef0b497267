#include "core/widgets/whole_number.h"

#include "core/utils/typed_number.h"

#include <QLineEdit>
#include <QRegularExpressionValidator>

namespace {

class WholeNumber : public QRegularExpressionValidator {
public:
    using QRegularExpressionValidator::QRegularExpressionValidator;
    State validate(QString &text, int &cursor) const override {
        const QString before = withLatinDigits(text.left(cursor));
        text = before + withLatinDigits(text.mid(cursor));
        cursor = int(before.size());
        return QRegularExpressionValidator::validate(text, cursor);
    }
};

} // namespace

void keepToWholeNumber(QLineEdit *field, int mostDigits) {
    field->setValidator(new WholeNumber(QRegularExpression(QString("\\d{0,%1}").arg(mostDigits)), field));
}
