#pragma once
// What was chosen, as short texts in a row. A press on one takes it away.
#include <QHash>
#include <QWidget>

#include <functional>

class Button;

class RemovableChips : public QWidget {
public:
    using Label = std::function<QString(const QString &entry)>;
    RemovableChips(std::function<void(const QString &entry)> remove, Label label);
    void setEntries(const QStringList &entries); // each once

private:
    Button *makeChip(const QString &entry);

    const std::function<void(const QString &entry)> remove;
    const Label label;
    QHash<QString, Button *> chips;
};
