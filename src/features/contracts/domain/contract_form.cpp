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

bool asksForTheirName(const Question &question) {
    if (question.names("address")) return question.names("name") && asksForTheirAddress(question);
    return question.namesAny("venue name", "promoter", "date venue", "media outlet");
}

bool asksForTheirDate(const Question &question) {
    return question.namesAny("performance date", "show date", "name and date", "name & date");
}

// In a template of the user's own: "[VENUE]", "[CITY]".
bool isAboutRecipientAlone(const ContractField &field) {
    static const QSet<QString> words{"VENUE", "CLUB", "PLACE", "LOCATION", "CITY", "TOWN", "DATE", "DATES"};
    return words.contains(field.key);
}

bool isOfRecipient(const ContractField &field) {
    const Question question(field);
    return asksForTheirName(question) || asksForTheirAddress(question) || asksForTheirDate(question) ||
           question.namesAny("rental date", "event date", "name dates", "client", "parties involved") ||
           isAboutRecipientAlone(field);
}

QString fromRecipient(const ContractField &field, const Recipient &recipient) {
    const Question question(field);
    const bool isNamed = question.names("address") || question.names("media outlet") == (recipient.type == "media");
    const QString pattern = field.type == FieldType::Date ? "yyyy-MM-dd" : "MMMM d, yyyy";
    QStringList parts;
    if (isNamed && asksForTheirName(question)) parts << recipient.name;
    if (asksForTheirAddress(question)) parts << recipient.address;
    if (asksForTheirDate(question)) parts << datesOf(recipient, DateFormat(pattern));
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

QString knownText(const ContractField &field, const std::optional<Recipient> &recipient, const Tour &tour) {
    const QString theirs = recipient && !recipient->isManual() ? fromRecipient(field, *recipient) : QString();
    return theirs.isEmpty() ? fromTour(field, tour) : theirs;
}

bool names(const QString &text, const QString &name) {
    const QString letter = "[\\p{L}\\d]";
    return text.contains(name) &&
           QRegularExpression("(?<!" + letter + ")" + QRegularExpression::escape(name) + "(?!" + letter + ")")
               .match(text)
               .hasMatch();
}

bool isEmptied(const std::pair<const QString &, QString &> &each) { return each.second.isEmpty(); }

bool isFilled(const QString &text) { return !text.trimmed().isEmpty(); }

} // namespace

ContractForm ContractForm::fromMap(const Json &map) {
    ContractForm form{.texts = textsIn(map[u"texts"]), .ofRecipients = {}};
    for (const auto &[recipient, texts] : map[u"ofRecipients"].map()) form.ofRecipients[recipient] = textsIn(texts);
    return form;
}

JsonObject ContractForm::toMap() const {
    JsonObject recipients;
    for (const auto &[recipient, texts] : ofRecipients.asKeyValueRange()) recipients.set(recipient, mapOf(texts));
    return {{"texts", mapOf(texts)}, {"ofRecipients", recipients}};
}

FieldTexts textsFor(const std::optional<Recipient> &recipient, const QList<ContractField> &fields,
                    const ContractForm &form, const Tour &tour) {
    const FieldTexts theirs = form.ofRecipients.value(recipient ? recipient->key() : QString());
    FieldTexts texts;
    for (const ContractField &field : fields) {
        const FieldTexts &typed = isOfRecipient(field) ? theirs : form.texts;
        texts[field.key] = typed.contains(field.key) ? typed[field.key] : knownText(field, recipient, tour);
    }
    return texts;
}

ContractForm withTyped(ContractForm form, const ContractField &field, const QString &recipientKey,
                       const std::optional<QString> &text) {
    const bool isTheirs = isOfRecipient(field);
    FieldTexts &typed = isTheirs ? form.ofRecipients[recipientKey] : form.texts;
    if (text)
        typed[field.key] = *text;
    else
        typed.remove(field.key);
    if (isTheirs && typed.isEmpty()) form.ofRecipients.remove(recipientKey);
    return form;
}

ContractForm withoutEmptied(ContractForm form) {
    form.texts.removeIf(&isEmptied);
    for (FieldTexts &texts : form.ofRecipients) texts.removeIf(&isEmptied);
    return form;
}

bool holdsTypedText(const ContractForm &form) {
    return std::ranges::any_of(form.texts, &isFilled) ||
           std::ranges::any_of(form.ofRecipients,
                               [](const FieldTexts &texts) { return std::ranges::any_of(texts, &isFilled); });
}

QStringList missingFields(const FieldTexts &texts, const QList<ContractField> &fields) {
    QStringList missing;
    for (const ContractField &field : fields) {
        const QString text = texts.value(field.key);
        const bool isUnread =
            field.type == FieldType::Number && !readNumber(text, kindOfNumber(field)).problem.isEmpty();
        if (isUnread || (field.required && text.trimmed().isEmpty())) missing << field.label;
    }
    return missing;
}

QString strangerIn(const ContractForm &form, const QList<ContractField> &fields, const Recipient &recipient,
                   const Tour &tour) {
    for (const Recipient &other : offeredRecipients(tour)) {
        if (other.name.isEmpty() || names(recipient.name, other.name)) continue;
        for (const ContractField &field : fields)
            if (names(form.texts.value(field.key), other.name)) return '"' + field.label + "\" names " + other.name;
    }
    return {};
}

NumberKind kindOfNumber(const ContractField &field) {
    return field.label.contains('%') ? NumberKind::Rate : NumberKind::Count;
}

JsonObject valuesOf(const FieldTexts &texts, const QList<ContractField> &fields) {
    JsonObject values;
    for (const ContractField &field : fields) values.set(field.key, texts.value(field.key));
    return values;
}

QList<QDate> datesIn(const QString &text, FieldType type) {
    const QStringList parts = type == FieldType::MultiDate   ? text.split(", ")
                              : type == FieldType::DateRange ? text.split(" to ")
                                                             : QStringList(text.section(" and ", 0, 0));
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
