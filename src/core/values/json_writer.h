#pragma once
#include "core/values/json.h"

// Puts the text of values together. Tours have some hundred thousand texts, most of them short and plain.
class JsonWriter {
public:
    void add(const Json &value); // compact
    void add(char letter) {
        makeRoom(1);
        *at++ = letter;
    }
    void addPlain(QStringView text); // neither quoted nor escaped
    QByteArray take();

private:
    void makeRoom(qsizetype bytes) {
        if (end - at < bytes) grow(bytes);
    }
    void grow(qsizetype bytes);
    void addBytes(QByteArrayView utf8);
    void addText(QStringView text);
    void addEscaped(QByteArrayView utf8);
    qsizetype addSimple(QStringView text); // how many letters at its start that are the same in JSON

    QByteArray written;
    char *at = nullptr, *end = nullptr;
};
