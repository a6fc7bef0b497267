#pragma once
// Puts another folder in the place of a user's tours: the old tours are there until the new ones are, and a swap that
// was cut short is finished at the next start. For a worker.
#include <QString>
#include <QStringList>

class TourTreeSwap {
public:
    TourTreeSwap(QString toursFolder, const QString &userId);

    QString incoming() const { return place + ".incoming"; } // to be filled before carryOut()
    QStringList incomingTours() const;                       // that can be read
    void carryOut() const;                                   // throws FileError, and then the old tours are back
    void discard() const;

    static QStringList finishInterrupted(const QString &toursFolder); // the users whose tours are the new ones now

private:
    QString ready() const { return place + ".ready"; }
    QString former() const { return place + ".former"; }
    const QString place;
};
