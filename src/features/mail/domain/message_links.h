#pragma once
#include <QList>
#include <QString>

struct MessagePiece { // of a message's text
    QString text;
    QString address = {}; // where it leads when it is a link: https://... or mailto:...
    bool operator==(const MessagePiece &) const = default;
};
QList<MessagePiece> withLinks(const QString &text); // all of it, in its order
