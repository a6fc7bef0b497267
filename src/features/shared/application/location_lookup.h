#pragma once
// Looks for the places that a text may mean, each time typing pauses.
#include "core/async/clock.h"

#include <QStringList>

class LocationLookup : public QObject {
    Q_OBJECT
public:
    using Search = std::function<Task<QStringList>(QString text)>;
    LocationLookup(Search search, std::shared_ptr<Clock> clock, QObject *parent = nullptr);

    struct Result {
        QStringList places;
        bool loading = false;
        QString error;
        bool operator==(const Result &) const = default;
    };
    const Result &result() const { return shown; }
    Q_SIGNAL void resultChanged();

    Task<> textChanged(QString text);
    void choose(const QString &place); // this very text is not looked up any more
    void close();                      // until the next change of the text

private:
    void show(Result result);

    const Search search;
    const std::shared_ptr<Clock> clock;
    QString chosen;
    int changes = 0;
    Result shown;
};
