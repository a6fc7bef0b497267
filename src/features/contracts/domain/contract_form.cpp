#include "features/contracts/domain/contract_form.h"

#include "core/utils/date_format.h"
#include "core/values/text_map.h"

namespace {

// A field is asked for by its key and by its label, without the example behind that.
class Question {
public:
    explicit Question(const ContractField &field)
        : text((QString(field.key).replace('_', ' ') + '\n' + field.label.section(" (e.g.", 0, 0)).toLower()) {}
    bool names(const char *words) const { return text.contains(QLatin1String(words)); }
    template<class... Words> bool namesAny(Words... words) const { return (names(words) || ...); }

private:
    const QString text;
};

// The artist's side has an address of its own, and so has a ticket seller.
bool asksForTheirAddress(const Question &question) {
    return question.names("address") &&
           !question.namesAny("artist", "manager", "agent", "agency", "musician", "ticketing");
}

bool asksForTheirName(const Question &question, const Recipient &recipient) {
    if (question.names("address")) return question.names("name") && asksForTheirAddress(question);
    return recipient.type == "venue" ? question.namesAny("venue name", "promoter", "date venue")
                                     : question.names("media outlet");
}

QString forRecipient(const ContractField &field, const Recipient &recipient) {
    const Question question(field);
    const bool asksForDate = question.namesAny("performance date", "show date", "name and date", "name & date");
    const QString pattern = field.type == FieldType::Date ? "yyyy-MM-dd" : "MMMM d, yyyy";
    QStringList parts;
    if (asksForTheirName(question, recipient)) parts << recipient.name;
    if (asksForTheirAddress(question)) parts << recipient.address;
    if (asksForDate && recipient.date) parts << DateFormat(pattern)(*recipient.date);
    parts.removeAll(QString());
    return parts.join(", ");
}

QString fromTour(const ContractField &field, const Tour &tour) {
    const Question question(field);
    if (question.names("address")) return {};
    if (question.namesAny("artist legal name", "artist name")) return tour.artist;
    if (question.names("tour manager")) return tour.tourManager.value_or(QString());
    if (question.namesAny("booking agent", "artist's representative")) return tour.bookingAgent.value_or(QString());
    return question.names("tour name") ? tour.name : QString();
}

// Where a filled-in text stands in what the user has made of it, -1 when nowhere.
qsizetype placeIn(const QString &text, const QString &filledIn) {
    const QRegularExpression words("(?<!\\w)" + QRegularExpression::escape(filledIn) + "(?!\\w)",
                                   QRegularExpression::UseUnicodePropertiesOption);
    const auto match = words.match(text);
    return match.hasMatch() ? match.capturedStart() : -1;
}

} // namespace

ContractForm ContractForm::fromMap(const Json &map) {
    return {.texts = textsIn(map[u"texts"]), .prefilled = textsIn(map[u"prefilled"])};
}
JsonObject ContractForm::toMap() const { return {{"texts", mapOf(texts)}, {"prefilled", mapOf(prefilled)}}; }

ContractForm prefilledForm(ContractForm form, const QList<ContractField> &fields, const Recipient &recipient,
                           const Tour &tour) {
    for (const ContractField &field : fields) {
        const QString theirs = recipient.isManual() ? QString() : forRecipient(field, recipient);
        const QString value = theirs.isEmpty() ? fromTour(field, tour) : theirs;
        const QString before = form.prefilled.value(field.key);
        QString &text = form.texts[field.key];
        const qsizetype place = before.isEmpty() ? -1 : placeIn(text, before);
        if (place >= 0)
            text.replace(place, before.size(), value);
        else if (text.isEmpty() && before.isEmpty())
            text = value;
        else
            continue;
        form.prefilled[field.key] = value;
    }
    return form;
}

ContractForm withEmptiedFilled(ContractForm form) {
    form.prefilled.removeIf([&form](const auto &each) { return form.texts.value(each.key()).isEmpty(); });
    return form;
}

bool holdsTypedText(const ContractForm &form) {
    const auto texts = form.texts.asKeyValueRange();
    return std::ranges::any_of(texts, [&form](const auto &each) {
        return !each.second.trimmed().isEmpty() && each.second != form.prefilled.value(each.first);
    });
}

QStringList missingFields(const ContractForm &form, const QList<ContractField> &fields) {
    QStringList missing;
    for (const ContractField &field : fields) {
        const QString text = form.texts.value(field.key);
        const bool isUnread =
            field.type == FieldType::Number && !readNumber(text, kindOfNumber(field)).problem.isEmpty();
        if (isUnread || (field.required && text.trimmed().isEmpty())) missing << field.label;
    }
    return missing;
}

NumberKind kindOfNumber(const ContractField &field) {
    return field.label.contains('%') ? NumberKind::Rate : NumberKind::Sum;
}

JsonObject valuesOf(const ContractForm &form, const QList<ContractField> &fields) {
    JsonObject values;
    for (const ContractField &field : fields) values.set(field.key, form.texts.value(field.key));
    return values;
}

QList<QDate> datesIn(const QString &text, FieldType type) {
    const QStringList parts = type == FieldType::MultiDate   ? text.split(", ")
                              : type == FieldType::DateRange ? text.split(" to ")
                                                             : QStringList(text);
    QList<QDate> dates;
    for (const QString &part : parts)
        if (const QDate date = QDate::fromString(part.trimmed(), Qt::ISODate); date.isValid()) dates << date;
    return dates;
}

QString textOfDates(const QList<QDate> &dates, FieldType type) {
    QStringList texts;
    for (const QDate &date : dates) texts << date.toString(Qt::ISODate);
    texts.removeDuplicates();
    return texts.join(type == FieldType::DateRange ? " to " : ", ");
}
