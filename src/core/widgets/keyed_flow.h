#pragma once
// Small widgets in a row that goes on in the next one. They follow a list of keys: each stays as long as its key is
// there, with its focus. Without keys it takes no room.
//     auto *chips = new KeyedFlow([this](const QString &city) { return makeChip(city); });
//     chips->setKeys(choices.cities);
#include <QHash>
#include <QWidget>

#include <functional>

class KeyedFlow : public QWidget {
public:
    explicit KeyedFlow(std::function<QWidget *(const QString &key)> make, QWidget *parent = nullptr);
    void setKeys(const QStringList &keys); // each once

private:
    const std::function<QWidget *(const QString &key)> make;
    QHash<QString, QWidget *> widgets;
    QStringList shown;
};
