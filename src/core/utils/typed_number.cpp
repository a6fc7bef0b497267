#include "core/utils/typed_number.h"

#include <QLocale>
#include <QRegularExpression>
#include <QSet>

namespace {

bool isInvisible(QChar sign) { return sign.category() == QChar::Other_Format; }
bool isMoneySign(QChar sign) { return sign.category() == QChar::Symbol_Currency; }

QString lettersOf(const QString &currency) {
    QString letters = currency.toCaseFolded();
    letters.removeIf([](QChar sign) { return sign == '.' || sign == ' ' || isInvisible(sign); });
    return letters;
}

// "EUR", "kr", "R$" and those of all other countries. A single letter may mean thousands, as in "5k".
const QSet<QString> &currencies() {
    static const QSet<QString> known = [] {
        QSet<QString> all{"euro", "euros", "fr", "sfr"};
        for (const QLocale &locale :
             QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory))
            for (const auto format : {QLocale::CurrencyIsoCode, QLocale::CurrencySymbol})
                all << lettersOf(locale.currencySymbol(format));
        return all.removeIf([](const QString &each) { return each.size() < 2; }), all;
    }();
    return known;
}

bool isCurrency(const QString &text) {
    QString letters = lettersOf(text);
    if (currencies().contains(letters)) return true;
    letters.removeIf(&isMoneySign);
    return letters.isEmpty() || currencies().contains(letters);
}

// One sign for each of those that mean the same.
QString plainSigns(const QString &typed) {
    static const QString apostrophes("’‘ʼ´`٬"), points("٫．"), commas("،，");
    QString text = withLatinDigits(typed);
    text.removeIf(&isInvisible);
    for (QChar &sign : text) {
        if (apostrophes.contains(sign)) sign = '\'';
        if (points.contains(sign)) sign = '.';
        if (commas.contains(sign)) sign = ',';
        if (sign == u'−' || sign.category() == QChar::Punctuation_Dash) sign = '-';
    }
    return text.simplified();
}

TypedNumber numberOf(QString text) {
    text.replace(',', '.');
    if (text.endsWith('.')) text.chop(1);
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? TypedNumber{number, text, {}} : TypedNumber();
}

TypedNumber readSum(const QString &text) {
    static const QRegularExpression
        // A word for money may end in a point, as "Fr." does; the one in "$.50" belongs to the number.
        parts(R"(^([\p{L}\p{Sc}][\p{L}\p{Sc}. ]*(?<![^\p{L}]\.))?([\d.,'][\d.,' ]*-{0,2}) ?([\p{L}\p{Sc}]\D*)?$)"),
        noCents("([.,]) ?--?$"), plain("^\\d{0,12}([.,]\\d{0,2})?$"),
        grouped("^[1-9]\\d{0,2}([.,' ])\\d{3}(\\1\\d{3}){0,2}((?!\\1)[.,]\\d{0,2})?$"),
        pointAndThree("^([1-9]\\d{0,2})\\.(\\d\\d)(\\d)$");
    const auto found = parts.match(text);
    if (!found.hasMatch() || !isCurrency(found.captured(1)) || !isCurrency(found.captured(3))) return {};
    QString number = found.captured(2).trimmed().replace(noCents, "\\1");
    if (const auto either = pointAndThree.match(number); either.hasMatch()) {
        const QString whole = either.captured(1), cents = either.captured(2), last = either.captured(3);
        return {.problem = "Write " + whole + cents + last + " or " + whole + '.' + cents};
    }
    if (const auto groups = grouped.match(number); groups.hasMatch())
        number.remove(groups.captured(1));
    else if (!plain.match(number).hasMatch())
        return {};
    return numberOf(number);
}

TypedNumber readRate(QString text) {
    static const QRegularExpression percent(" ?[%٪％]$"), plain("^\\d{0,12}([.,]\\d*)?$");
    text.remove(percent);
    return plain.match(text).hasMatch() ? numberOf(text) : TypedNumber();
}

TypedNumber readCount(const QString &text) {
    static const QRegularExpression whole("^\\d{1,9}$");
    return whole.match(text).hasMatch() ? numberOf(text) : TypedNumber();
}

} // namespace

TypedNumber readNumber(const QString &typed, NumberKind kind) {
    const QString text = plainSigns(typed);
    if (text.isEmpty()) return {};
    const bool isSum = kind == NumberKind::Sum, isRate = kind == NumberKind::Rate;
    TypedNumber read = isSum ? readSum(text) : isRate ? readRate(text) : readCount(text);
    if (read.number || !read.problem.isEmpty()) return read;
    read.problem = isBelowZero(text) ? "Must be > 0"
                   : isSum           ? "Write a sum such as 1250.50"
                   : isRate          ? "Write a rate such as 8.5"
                                     : "Write a number such as 12";
    return read;
}

std::optional<double> numberIn(const QString &typed, NumberKind kind) { return readNumber(typed, kind).number; }

bool isBelowZero(const QString &typed) {
    static const QRegularExpression minus("^[^\\d-]*-[^\\d-]*\\d");
    return minus.match(plainSigns(typed)).hasMatch();
}

QString withLatinDigits(QString text) {
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool isPair = text[i].isHighSurrogate() && i + 1 < text.size();
        const char32_t character = isPair ? QChar::surrogateToUcs4(text[i], text[i + 1]) : text[i].unicode();
        if (QChar::isDigit(character)) text.replace(i, isPair ? 2 : 1, QString::number(QChar::digitValue(character)));
    }
    return text;
}
