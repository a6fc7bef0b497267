#include "core/widgets/one_line.h"

#include <QLineEdit>
#include <QRegularExpression>
#include <QValidator>

namespace {

class OneLine : public QValidator {
public:
    explicit OneLine(QLineEdit *field) : QValidator(field), field(field) {}
    State validate(QString &text, int &cursor) const override {
        static const QRegularExpression breaks("[\\n\\r\\x{2028}\\x{2029}]+"), lastBreaks(breaks.pattern() + "$");
        if (!text.contains(breaks)) return Acceptable;
        text.remove(lastBreaks);
        const QString before = text.left(cursor).replace(breaks, " ");
        text = before + text.mid(cursor).replace(breaks, " ");
        cursor = int(before.size());
        if (field->isUndoAvailable() && field->echoMode() == QLineEdit::Normal) writeAnew(text, cursor);
        return Acceptable;
    }

private:
    // Qt forgets all that could be undone when a text is changed in here. So the lines are taken back, and one is written.
    void writeAnew(QString &text, int &cursor) const {
        QSignalBlocker quiet(field);
        field->undo();
        quiet.unblock();
        const int start = field->hasSelectedText() ? field->selectionStart() : field->cursorPosition();
        field->insert(text.mid(start, cursor - start));
        text = field->text();
        cursor = field->cursorPosition();
    }

    QLineEdit *const field;
};

} // namespace

void keepInOneLine(QLineEdit *field) { field->setValidator(new OneLine(field)); }
