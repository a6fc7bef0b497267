#pragma once
#include <QWidget>

class ColorSwatch;

// A row of swatches, one for each colour of a tour. One of them is chosen.
class ColorChoice : public QWidget {
public:
    explicit ColorChoice(const QString &key, QWidget *parent = nullptr);
    const QString &key() const { return chosen; }
    void setKey(const QString &key);

private:
    QString chosen;
    QList<ColorSwatch *> swatches; // in the order of tourColors
};
