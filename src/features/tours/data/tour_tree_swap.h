#pragma once
// Puts another folder in the place of a user's tours. The old tours are there until the new ones are, and stay beside
// them until finish(): a start after a crash sees by them that the new ones came last. For a worker.
#include <QString>
#include <QStringList>

class TourTreeSwap {
public:
    TourTreeSwap(const QString &toursFolder, const QString &userId);

    QString incoming() const { return place + ".incoming"; } // to be filled before carryOut()
    QStringList incomingTours() const;                       // that can be read
    void carryOut() const;                                   // throws FileError, and then the old tours are back
    void finish() const; // once all that follows from the new tours is on disk; throws FileError, and nothing changed
    void undo() const;   // before finish(): the old tours are back
    void discard() const;

    // Brings swaps to their end that were cut short. Gives the users who have new tours and need finish().
    static QStringList carryOutInterrupted(const QString &toursFolder);

private:
    bool exchange() const; // else the old tours are in their place, and the new ones gone

    QString ready() const { return place + ".ready"; } // counts from the moment it exists
    QString former() const { return place + ".former"; }
    QString gone() const { return place + ".gone"; }
    const QString place;
};
