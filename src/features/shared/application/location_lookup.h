#pragma once
// Looks for the places that a text may mean, each time typing pauses.
#include "core/async/clock.h"

#include <QStringList>

struct LookupPace { // when a typed text is worth a search
    qsizetype shortest = 3;
    std::chrono::milliseconds pause{500};
};

class LocationLookup : public QObject {
    Q_OBJECT
public:
    using Search = std::function<Task<QStringList>(QString text)>;
    LocationLookup(Search search, std::shared_ptr<Clock> clock, LookupPace pace = {}, QObject *parent = nullptr);

    struct Result {
        QStringList places;
        bool loading = false;
        QString error;
        bool operator==(const Result &) const = default;
    };
    const Result &result() const { return shown; }
    Q_SIGNAL void resultChanged();

    bool isAnswered(const QString &text) const { return text == answered && shown.error.isEmpty(); } // by the result
    bool isTooShort(const QString &text) const { return text.size() < pace.shortest; }

    Task<> textChanged(QString text);
    Task<QStringList> lookUp(QString text); // at once, and to the end, though another text may be shown by then
    void choose(const QString &place);      // this very text is not looked up before another one was typed
    void close();                           // until the next change of the text

private:
    void show(Result result, const QString &text = {});

    const Search search;
    const std::shared_ptr<Clock> clock;
    const LookupPace pace;
    QString chosen;
    int changes = 0;
    Result shown;
    QString answered; // the text that it is for
};
