#include "core/values/html_selector.h"

#include <stdexcept>

namespace {

bool isBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\f' || c == '\r'; }
bool isNamePart(char c) { return isalnum(uchar(c)) || c == '-' || c == '_' || uchar(c) >= 0x80; }

bool hasWord(QByteArrayView text, QByteArrayView word) {
    for (qsizetype at = 0; at < text.size();) {
        qsizetype end = at;
        while (end < text.size() && !isBlank(text[end])) ++end;
        if (text.sliced(at, end - at) == word) return true;
        at = end + 1;
    }
    return false;
}

class SelectorReader {
public:
    explicit SelectorReader(QByteArrayView text) : text(text) {}

    QList<HtmlSelector> read() {
        QList<HtmlSelector> selectors;
        do selectors.append(readSelector());
        while (skip(','));
        if (at < text.size()) fail();
        return selectors;
    }

private:
    HtmlSelector readSelector() {
        HtmlSelector selector;
        skipBlanks();
        do {
            selector.steps.append(readStep());
            skipBlanks();
        } while (at < text.size() && text[at] != ',');
        return selector;
    }

    HtmlSelector::Step readStep() {
        using Test = HtmlSelector::Test;
        const qsizetype begin = at;
        HtmlSelector::Step step;
        if (!skip('*')) step.name = readName().toLower();
        for (;;) {
            if (skip('.'))
                step.tests.append({"class", Test::HasWord, neededName()});
            else if (skip('#'))
                step.tests.append({"id", Test::Equal, neededName()});
            else if (skip('['))
                step.tests.append(readTest());
            else
                break;
        }
        if (at == begin) fail();
        return step;
    }

    HtmlSelector::Test readTest() {
        using Test = HtmlSelector::Test;
        static constexpr std::pair<char, Test::Kind> kinds[] = {
            {'~', Test::HasWord}, {'^', Test::Begins}, {'$', Test::Ends}, {'*', Test::Contains}};
        Test test{.attribute = neededName().toLower()};
        if (skip(']')) return test;
        test.kind = Test::Equal;
        for (const auto &[sign, kind] : kinds)
            if (skip(sign)) test.kind = kind;
        if (!skip('=') || !skip('"')) fail();
        const qsizetype end = text.indexOf('"', at);
        if (end < 0) fail();
        test.value = text.sliced(at, end - at).toByteArray();
        at = end + 1;
        if (!skip(']')) fail();
        return test;
    }

    QByteArray readName() {
        const qsizetype begin = at;
        while (at < text.size() && isNamePart(text[at])) ++at;
        return text.sliced(begin, at - begin).toByteArray();
    }
    QByteArray neededName() {
        const QByteArray name = readName();
        if (name.isEmpty()) fail();
        return name;
    }
    void skipBlanks() {
        while (at < text.size() && isBlank(text[at])) ++at;
    }
    bool skip(char c) {
        if (at == text.size() || text[at] != c) return false;
        ++at;
        return true;
    }
    [[noreturn]] void fail() const {
        throw std::invalid_argument("not a known selector: " + text.toByteArray().toStdString());
    }

    const QByteArrayView text;
    qsizetype at = 0;
};

} // namespace

bool HtmlSelector::Test::accepts(const char *found) const {
    if (!found) return false;
    const QByteArrayView text(found);
    switch (kind) {
    case Present:
        return true;
    case Equal:
        return text == value;
    case HasWord:
        return hasWord(text, value);
    case Begins:
        return !value.isEmpty() && text.startsWith(value);
    case Ends:
        return !value.isEmpty() && text.endsWith(value);
    case Contains:
        return !value.isEmpty() && text.contains(value);
    }
    return false;
}

QList<HtmlSelector> readSelectors(QByteArrayView text) { return SelectorReader(text).read(); }
