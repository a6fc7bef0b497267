#pragma once
// Remembers every change of a tour, who made it, and what they had seen of the tour by then. So it can tell which
// changes a later state should still show, although the machines share no clock.
#include "core/values/date_time.h"
#include "features/tours/domain/tour.h"

#include <QSet>

class Witness {
public:
    // All of the tour is known to them from now on.
    void sees(const QString &who, const JsonObject &tour);
    void forgets(const QString &who); // old files lie there now: they know what they see from then on
    // Gives the number of the change. It counts for both outcomes until succeeded() is called.
    int changes(const QString &who, const JsonObject &before, const JsonObject &after, const DateTime &now);
    void succeeded(int change);
    void excuse(int change) { successes.remove(change); } // it had no chance
    void excuseAll() { successes.clear(); }

    QString told(int change) const; // in words
    // What is missing or older than it should be, in words.
    QStringList faults(const JsonObject &tour) const;

    // The web service's own actor: no later decision counts that was made without seeing its changes.
    static inline const QString web = "web";

private:
    struct Thing { // "note 7", "venue 3" ...; what is joined as one value
        QString tour, record, field;
        bool operator<(const Thing &other) const {
            return std::tie(tour, record, field) < std::tie(other.tour, other.record, other.field);
        }
        bool operator==(const Thing &) const = default;
    };
    using Contents = std::multimap<Thing, QString>;
    struct Version {
        Thing thing;
        QString text, who;
        QSet<int> seen; // versions that its maker knew
        int change = 0;
        DateTime at = {};
    };
    struct Removal {
        QString tour, record, who;
        QSet<int> seen;
        int change = 0;
        DateTime at = {};
    };

    struct Order { // in which somebody put the records of a list
        QString tour, list, who;
        QStringList names;
        int change = 0;
    };

    static Contents contentsOf(const JsonObject &tour);
    void compareOrders(const QString &who, const JsonObject &before, const JsonObject &after);
    QString faultOf(const Order &order, const JsonObject &tour) const;
    static bool has(const Contents &contents, const QString &tour, const QString &record);
    const QList<int> &versionsOf(const Thing &thing, const QString &text) const; // somebody may write it again
    bool knows(const QSet<int> &seen, const Version &version) const;             // or one that says the same
    QString faultOf(const Version &version, const Contents &contents) const;
    QString faultOf(const Removal &removal, const Contents &contents) const;
    bool mayBeReplaced(const Version &version) const;

    QList<Version> versions;
    QList<Removal> removals;
    QList<Order> orders;
    QSet<QString> removedNames;
    std::map<std::pair<Thing, QString>, QList<int>> numbers;
    QMap<std::pair<QString, QString>, QSet<int>> known; // by who, of which tour
    QSet<int> successes;
    int lastChange = 0;
};
