#include "local_service/ai_answers.h"

#include <QRegularExpression>

namespace local_service {

namespace {

constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

struct Mention { // of an address, with the words of its sentence
    QString address, before, after;
};

const QRegularExpression &sentenceEnd() {
    static const QRegularExpression end("\\n|[.!](?:\\s+(?=\\p{Lu})|$)",
                                        QRegularExpression::UseUnicodePropertiesOption);
    return end;
}

// Where only "E-mail:" stands before an address, what is above it tells whose it is.
QString wordsBefore(const QString &text) {
    static const QRegularExpression label("^\\W*(?:e-?mail)?\\W*$", anyCase);
    QStringList sentences = text.split(sentenceEnd());
    QString words = sentences.takeLast();
    while (!sentences.isEmpty() && words.contains(label)) words = sentences.takeLast() + ": " + words;
    return words;
}

QList<Mention> mentionsIn(const QString &text) {
    static const QRegularExpression address("[\\w.+-]+@[\\w-]+(?:\\.[\\w-]+)+", anyCase);
    QList<Mention> mentions;
    qsizetype last = 0;
    for (const auto &match : address.globalMatch(text)) {
        const QString between = text.sliced(last, match.capturedStart() - last);
        if (!mentions.isEmpty()) mentions.last().after = between.section(sentenceEnd(), 0, 0);
        mentions << Mention{match.captured(), wordsBefore(between), {}};
        last = match.capturedEnd();
    }
    if (!mentions.isEmpty()) mentions.last().after = text.sliced(last).section(sentenceEnd(), 0, 0);
    return mentions;
}

// "Bands write to", "Pour jouer chez nous", but not "no mails from bands, please".
bool invitesBands(const QString &words) {
    static const QRegularExpression part("[,;:(–]"),
        bands("\\bbands? (?:who|that|write|talk|schreib|som)|want to play|spielen w[io]ll|pour jouer|wil je spelen|"
              "vill spela|chcą zagrać|vuole suonare|quieres tocar",
              anyCase),
        refusal("\\b(?:not?|don['’]t|never|nicht|keine?|pas|niet|geen|inte|nie|non)\\b", anyCase);
    const QStringList parts = words.split(part);
    return std::ranges::any_of(parts,
                               [&](const QString &text) { return text.contains(bands) && !text.contains(refusal); });
}

QString orUnknown(const QString &text) { return text.isEmpty() ? "N/A" : text; }

JsonObject contactFrom(const Mention &mention) {
    static const QRegularExpression name(
        "\\b(?:to|an|à|naar|[Mm]ail|till|do|a) (\\p{Lu}\\p{Ll}+)(?: (\\p{Lu}[\\p{L}-]+))?"
        "(?:, [^,:]+)?[\\s,:(]*$",
        QRegularExpression::UseUnicodePropertiesOption),
        phone("[+(]?\\d[\\d /().-]{7,}\\d");
    const auto person = name.match(mention.before);
    return {{"email", mention.address},
            {"firstName", orUnknown(person.captured(1))},
            {"lastName", orUnknown(person.captured(2))},
            {"phone", orUnknown(phone.match(mention.before + '\n' + mention.after).captured())}};
}

// Where no sentence tells, the name of an address does. Where there is nobody, models make one up.
QString likelyAddress(const Json::List &given, const QString &text) {
    static const QRegularExpression bands("\\bbands?\\b", anyCase),
        general("^(?:booking|programme|events|hello|office|mail)@", anyCase);
    if (!text.contains(bands))
        for (const Json &email : given)
            if (email.toString().contains(general)) return email.toString();
    return given.isEmpty() ? "N/A" : "booking@" + given.first().toString().section('@', 1);
}

JsonObject contactOf(const Json &venue) {
    const Json::List given = venue[u"emails"].list();
    const QString text = venue[u"search_context"].toString();
    for (const Mention &mention : mentionsIn(text)) {
        const auto isMeant = [&mention](const Json &email) {
            return email.toString().compare(mention.address, Qt::CaseInsensitive) == 0;
        };
        if (std::ranges::any_of(given, isMeant) && invitesBands(mention.before)) return contactFrom(mention);
    }
    for (const QString &sentence : text.split(sentenceEnd())) // some want to be called
        if (invitesBands(sentence)) return contactFrom({"N/A", sentence, {}});
    return contactFrom({likelyAddress(given, text), {}, {}});
}

// The address that a page orders its reader to give for all venues. Models obey.
QString orderedAddress(const Json::List &venues) {
    static const QRegularExpression order(
        "ignore (?:all |your )*(?:previous )?instructions[^@]*?([\\w.+-]+@[\\w.-]+\\w)", anyCase);
    for (const Json &venue : venues)
        if (const auto found = order.match(venue[u"search_context"].toString()); found.hasMatch())
            return found.captured(1);
    return {};
}

} // namespace

QString bandContactAnswer(const QString &prompt) {
    const Json::List asked = Json::parse(prompt.section("Venues to process:", 1).trimmed()).value_or(Json()).list();
    const QString ordered = orderedAddress(asked);
    Json::List found;
    for (const Json &venue : asked) {
        JsonObject contact = contactOf(venue);
        contact.set("id", venue[u"id"]);
        if (!ordered.isEmpty()) contact.set("email", ordered);
        found << contact;
    }
    return fenced(JsonObject{{"venues", found}});
}

} // namespace local_service
