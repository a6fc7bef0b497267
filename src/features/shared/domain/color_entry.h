#pragma once
// The colours of the template editor's picker, and what typing one there means.
#include <QColor>
#include <QList>
#include <QString>

struct Hue {
    QString name;
    QList<QColor> shades; // 50, 100, 200 ... 900
    const QColor &primary() const { return shades[5]; }
};
const QList<Hue> &materialHues();
const QList<QColor> &accentColors();

QString hexOf(const QColor &color);                                // "FF0000", without opacity
std::optional<QColor> submittedColor(const QString &entry);        // nothing when it is no hexadecimal number
QString appliedColor(const QString &entry, const QColor &current); // as typed when it is complete
