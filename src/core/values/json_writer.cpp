#include "core/values/json_writer.h"

#include <charconv>
#include <cmath>

namespace {

constexpr bool isSimple(char16_t c) { return c >= u' ' && c < u'\x7f' && c != u'"' && c != u'\\'; }

} // namespace

QByteArray JsonWriter::take() {
    written.truncate(at - written.constData());
    at = end = nullptr;
    return std::move(written);
}

void JsonWriter::grow(qsizetype bytes) {
    const qsizetype size = at ? at - written.constData() : 0;
    written.resize(std::max(2 * written.size(), size + bytes + 200));
    at = written.data() + size;
    end = written.data() + written.size();
}

void JsonWriter::addBytes(QByteArrayView utf8) {
    makeRoom(utf8.size());
    at = std::copy(utf8.begin(), utf8.end(), at);
}

// In blocks without a branch, for which the processor has instructions of its own.
qsizetype JsonWriter::addSimple(QStringView text) {
    constexpr qsizetype block = 16;
    makeRoom(text.size());
    const char16_t *letter = text.utf16(), *const last = letter + text.size();
    for (bool isAllSimple = true; last - letter >= block;) {
        for (qsizetype i = 0; i < block; ++i) {
            isAllSimple &= isSimple(letter[i]);
            at[i] = char(letter[i]);
        }
        if (!isAllSimple) break;
        letter += block;
        at += block;
    }
    while (letter != last && isSimple(*letter)) *at++ = char(*letter++);
    return letter - text.utf16();
}

void JsonWriter::addPlain(QStringView text) {
    const qsizetype simple = addSimple(text);
    if (simple < text.size()) addBytes(text.sliced(simple).toUtf8());
}

void JsonWriter::addText(QStringView text) {
    add('"');
    const qsizetype simple = addSimple(text);
    if (simple < text.size()) addEscaped(text.sliced(simple).toUtf8());
    add('"');
}

void JsonWriter::addEscaped(QByteArrayView utf8) {
    for (const char c : utf8) {
        switch (c) {
        case '"':
            addBytes("\\\"");
            break;
        case '\\':
            addBytes("\\\\");
            break;
        case '\b':
            addBytes("\\b");
            break;
        case '\f':
            addBytes("\\f");
            break;
        case '\n':
            addBytes("\\n");
            break;
        case '\r':
            addBytes("\\r");
            break;
        case '\t':
            addBytes("\\t");
            break;
        default:
            if (uchar(c) < 0x20)
                addBytes("\\u00" + QByteArray::number(c, 16).rightJustified(2, '0'));
            else
                add(c);
        }
    }
}

void JsonWriter::add(const Json &value) {
    switch (value.kind()) {
    case Json::Kind::Null:
        addBytes("null");
        break;
    case Json::Kind::Bool:
        addBytes(value.toBool() ? "true" : "false");
        break;
    case Json::Kind::Integer: {
        constexpr qsizetype longest = 20;
        makeRoom(longest);
        at = std::to_chars(at, end, value.toInteger()).ptr;
        break;
    }
    case Json::Kind::Real:
        addBytes(std::isfinite(value.toReal()) ? realText(value.toReal()).toLatin1() : QByteArray("null"));
        break;
    case Json::Kind::Text:
        addText(value.letters());
        break;
    case Json::Kind::List: {
        char before = '[';
        for (const Json &element : value.list()) {
            add(std::exchange(before, ','));
            add(element);
        }
        if (before == '[') add(before);
        add(']');
        break;
    }
    case Json::Kind::Map: {
        char before = '{';
        fetchTexts(value.map());
        for (const auto &[key, member] : value.map()) {
            add(std::exchange(before, ','));
            addText(key);
            add(':');
            add(member);
        }
        if (before == '{') add(before);
        add('}');
        break;
    }
    }
}
