#include "core/widgets/one_line.h"

#include <QLineEdit>
#include <QRegularExpression>
#include <QValidator>

namespace {

class OneLine : public QValidator {
public:
    using QValidator::QValidator;
    State validate(QString &text, int &cursor) const override {
        static const QRegularExpression breaks("[\\n\\r\\x{2028}\\x{2029}]+"), lastBreaks(breaks.pattern() + "$");
        if (!text.contains(breaks)) return Acceptable;
        text.remove(lastBreaks);
        const QString before = text.left(cursor).replace(breaks, " ");
        text = before + text.mid(cursor).replace(breaks, " ");
        cursor = int(before.size());
        return Acceptable;
    }
};

} // namespace

void keepInOneLine(QLineEdit *field) { field->setValidator(new OneLine(field)); }
