#pragma once
// What other computers have changed in many tours, for who is about to write into all of them or to copy them.
#include "core/async/task.h"
#include "core/state/scope.h"

class NewsOfTours : public QObject {
public:
    NewsOfTours(Scope &scope, QString userId, QStringList tourIds);

    enum Reading { Done, Unanswered, Gone };
    // Of each tour in its turn, while the next ones are asked for. A web service that is away or silent is not asked for
    // each: then what is known here has to do. Throws FileError when there is news that the disk refuses: nothing may be
    // written over it.
    Task<Reading> next();

private:
    Task<Reading> read(QString tourId);

    Scope &scope;
    const QString userId;
    const QStringList tourIds;
    QList<Task<Reading>> readings; // that have begun
    qsizetype given = 0, unanswered = 0;
};
