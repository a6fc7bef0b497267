#include "features/contracts/domain/contract_form.h"

#include "core/utils/date_format.h"
#include "core/utils/validators.h"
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

struct Wanted { // of a recipient
    bool name = false, place = false, date = false;
    bool others = false;                  // of which the tour knows few
    QString Recipient::*detail = nullptr; // one of those that it knows
    bool isAnything() const { return name || place || date || others; }
};

// What a word asks for in the keys of the user's own templates. Of what is Unknown or a Detail the tour knows little. A
// Detail is the recipient's when the other words are.
enum class Word { Another, Between, Detail, Unknown, Name, Place, Date };

Word meaningOf(const QString &word) {
    static const QHash<QString, Word> words = [] {
        const std::pair<Word, const char *> known[] = {
            {Word::Name, "VENUE CLUB HALL THEATRE THEATER ARENA FESTIVAL PROMOTER ORGANISER ORGANIZER OUTLET"},
            {Word::Place, "PLACE LOCATION CITY TOWN ADDRESS"},
            {Word::Date, "DATE DATES"},
            {Word::Unknown, "CLIENT COUNTRY STREET POSTCODE ZIP DAY"},
            {Word::Detail, "CONTACT PERSON MANAGER REPRESENTATIVE EMAIL PHONE TELEPHONE NUMBER VAT ID RENTAL TIME"},
            {Word::Between, "OF AND THE NAME LEGAL SHOW CONCERT GIG EVENT PERFORMANCE MEDIA"}};
        QHash<QString, Word> all;
        for (const auto &[meaning, names] : known)
            for (const QString &name : QString(names).split(' ')) all.insert(name, meaning);
        return all;
    }();
    return words.value(word, Word::Another);
}

// "[VENUE_EMAIL]" and "[CONTACT_PERSON_OF_THE_CLUB]" ask for what the tour knows, "[VENUE_MANAGER]" doesn't: he may be
// somebody else.
QString Recipient::*detailIn(const QString &key) {
    static const std::pair<QRegularExpression, QString Recipient::*> details[] = {
        {QRegularExpression("^(CONTACT_(PERSON_)?)?EMAIL(_ADDRESS)?$"), &Recipient::email},
        {QRegularExpression("^(CONTACT_(PERSON_)?)?(TELE)?PHONE(_NUMBER)?$"), &Recipient::phone},
        {QRegularExpression("^CONTACT(_PERSON)?(_NAME)?$"), &Recipient::contact},
        {QRegularExpression("^STREET(_ADDRESS)?$"), &Recipient::street},
        {QRegularExpression("^COUNTRY$"), &Recipient::country}};
    QStringList words = key.split('_', Qt::SkipEmptyParts);
    words.removeIf([](const QString &word) {
        return meaningOf(word) == Word::Name || word == "OF" || word == "THE" || word == "MEDIA";
    });
    const QString asked = words.join('_');
    for (const auto &[form, detail] : details)
        if (form.match(asked).hasMatch()) return detail;
    return nullptr;
}

// "[VENUE_CITY]" and "[DATE_OF_CONCERT]" speak of the recipient alone, "[VENUE_SHARE]" and "[DATE_OF_SIGNING]" don't.
Wanted wantedByKey(const QString &key) {
    QSet<Word> words;
    for (const QString &word : key.split('_', Qt::SkipEmptyParts)) words << meaningOf(word);
    const bool hasName = words.contains(Word::Name), hasPlace = words.contains(Word::Place),
               hasDate = words.contains(Word::Date), isUnknown = words.contains(Word::Unknown);
    if (words.contains(Word::Another) || !(hasName || hasPlace || hasDate || isUnknown)) return {};
    if (isUnknown || words.contains(Word::Detail)) return {.others = true, .detail = hasName ? detailIn(key) : nullptr};
    static const QRegularExpression several("_AND_|NAME_|DATE_VENUE"); // "VENUE_CITY" asks for the town alone
    const bool isOneThing = (hasPlace || hasDate) && !key.contains(several);
    return {.name = hasName && !isOneThing, .place = hasPlace, .date = hasDate};
}

Wanted wantedBy(const ContractField &field) {
    if (isOfOwnTemplate(field)) return wantedByKey(field.key);
    const Question question(field);
    return {.name = asksForTheirName(question),
            .place = asksForTheirAddress(question),
            .date = asksForTheirDate(question),
            .others = question.namesAny("rental date", "event date", "name dates", "client", "parties involved")};
}

QString fromRecipient(const ContractField &field, const Recipient &recipient) {
    const Question question(field);
    const Wanted wanted = wantedBy(field);
    const bool isNamed = wanted.place || question.names("outlet") == (recipient.type == "media");
    const QString pattern = field.type == FieldType::Date ? "yyyy-MM-dd" : "MMMM d, yyyy";
    QStringList parts;
    if (isNamed && wanted.name) parts << recipient.name;
    if (wanted.place) parts << recipient.address;
    if (wanted.date) parts << datesOf(recipient, DateFormat(pattern));
    const bool isUsable = wanted.detail != &Recipient::email || isValidEmail(recipient.email);
    if (isNamed && wanted.detail && isUsable) parts << recipient.*wanted.detail;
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

bool isOfOwnTemplate(const ContractField &field) { return field.label == QString(field.key).replace('_', ' '); }

bool isOfShowDate(const QString &key) {
    return asksForTheirDate(Question({.key = key, .label = {}})) || wantedByKey(key).date;
}

bool isOfRecipient(const ContractField &field) { return wantedBy(field).isAnything(); }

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
