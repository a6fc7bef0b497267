#include "features/shared/widgets/app_time_picker.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/utils/typed_number.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/picker_buttons.h"

#include <QBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QTimeEdit>

namespace {

using Close = CustomAppDialog::Closer<QTime>;

// What up to four digits mean: "9", "14", "230", "1430". Hours that have no half of the day to themselves keep the one
// shown; so do the minutes until they are typed.
QTime timeOf(const QString &digits, QTime shown) {
    const bool isShort = digits.size() == 3 && digits[0] != '0';
    for (const int hourDigits : {isShort ? 1 : 2, isShort ? 2 : 1}) {
        const QString minutes = digits.mid(hourDigits);
        const int hour = digits.left(hourDigits).toInt(), half = hour == 0 || hour > 12 ? 0 : shown.hour() / 12;
        const QTime time(hour == 12 ? 12 * half : hour + 12 * half,
                         minutes.isEmpty() ? shown.minute() : minutes.toInt());
        if (time.isValid()) return time;
    }
    return shown;
}

// Whoever reaches the minutes by arrow key or click has them selected. Beside them, Qt would swallow the first digit.
// Of 14:30 it would make 10:05, so digits from the hour on are read here.
class TimeField : public QTimeEdit {
public:
    explicit TimeField(QTime initial) : QTimeEdit(initial) { lineEdit()->installEventFilter(this); }

protected:
    void keyPressEvent(QKeyEvent *event) override {
        const QString text = withLatinDigits(event->text());
        if (text.size() == 1 && text[0].isDigit() && (!digits.isEmpty() || currentSection() == HourSection))
            return read(text);
        digits.clear();
        if (text == ":" || text == ".") return setSelectedSection(MinuteSection);
        if (const QString half = text.toLower(); half == "a" || half == "p") {
            setTime(QTime(time().hour() % 12 + (half == "p" ? 12 : 0), time().minute()));
            return setSelectedSection(AmPmSection);
        } else if (half == "m") { // the end of both
            return;
        }
        if (event->key() != Qt::Key_Left && event->key() != Qt::Key_Right) {
            QKeyEvent typed(event->type(), event->key(), event->modifiers(), text, event->isAutoRepeat());
            QTimeEdit::keyPressEvent(&typed);
            return event->setAccepted(typed.isAccepted());
        }
        const int next = currentSectionIndex() + (event->key() == Qt::Key_Right ? 1 : -1);
        setSelectedSection(sectionAt(std::clamp(next, 0, sectionCount() - 1)));
    }
    bool eventFilter(QObject *text, QEvent *event) override {
        const bool handled = QTimeEdit::eventFilter(text, event);
        if (event->type() == QEvent::MouseButtonRelease) {
            digits.clear();
            setSelectedSection(currentSection());
        }
        return handled;
    }

private:
    QString digits; // typed since the hour was reached
    QTime before;

    void read(const QString &digit) {
        if (digits.isEmpty()) before = time();
        digits += digit;
        setTime(timeOf(digits, before));
        setSelectedSection(digits.size() == 1 ? HourSection : digits.size() < 4 ? MinuteSection : AmPmSection);
        if (digits.size() == 4) digits.clear();
    }
};

QTimeEdit *makeField(QTime initial) {
    auto *field = new TimeField(initial);
    field->setLocale(QLocale::c()); // AM and PM, as everywhere in the application
    field->setDisplayFormat("hh:mm AP");
    field->setAlignment(Qt::AlignCenter);
    field->setWrapping(true);
    field->setAccessibleName("Time");
    field->setFont(TextStyle{.size = 32, .weight = 600}.font());
    field->setMinimumSize(1, scaled(72)); // large texts would push the buttons out of a narrow window
    field->setSelectedSection(QDateTimeEdit::HourSection);
    return field;
}

QWidget *makeContent(QTime initial, const Close &close) {
    auto *content = new QWidget;
    auto *field = makeField(initial);
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::l);
    column->addWidget(new TextLabel("Select time", {.role = TextRole::titleMedium}));
    column->addWidget(field);
    column->addLayout(pickerButtons([close] { close(); }, [close, field] { close(field->time()); }));
    return content;
}

} // namespace

Task<std::optional<QTime>> AppTimePicker::pickTime(QWidget *context, QTime initial) {
    const AppDialogOptions options{.maxWidth = scaled(325),
                                   .showCloseButton = false,
                                   .contentPadding = QMargins(Space::l, Space::l, Space::l, Space::s)};
    return CustomAppDialog::show<QTime>(context, options,
                                        [initial](const Close &close) { return makeContent(initial, close); });
}

Task<std::optional<DateTime>> AppTimePicker::pickDateTime(QWidget *context, DateTime now,
                                                          std::optional<DateTime> initial) {
    const QPointer<QWidget> screen = context;
    const DateTime start = initial.value_or(now).toLocal();
    const auto days =
        co_await AppDatePicker::pickDate(context, {.initialDate = initial ? std::optional(start.date()) : std::nullopt,
                                                   .firstDate = now.date(),
                                                   .today = now.date(),
                                                   .size = AppDatePicker::roomySize(context)});
    if (!days || days->isEmpty() || !screen) co_return {};
    const auto time = co_await pickTime(screen, QTime(start.time().hour(), start.time().minute()));
    co_return DateTime(days->first(), time.value_or(QTime(0, 0)));
}
