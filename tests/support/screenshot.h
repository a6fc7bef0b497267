#pragma once
// Pictures of what a test shows, for people to look at: SCREENSHOTS=/tmp/pictures ./test sign_in
#include <QList>
#include <QSize>
#include <QString>

class QWidget;

// Saves NAME-light-1400.png, NAME-dark-1400.png and so on; does nothing when SCREENSHOTS isn't set.
void screenshot(const QString &name, QWidget &screen,
                const QList<QSize> &sizes = {{1400, 900}, {400, 800}, {800, 900}, {4000, 1500}});
