#pragma once
// The days that a text names, however people write them: "5.3.2026", "03/05/26", "March 5th", "5 de marzo de 2026".
#include <QDate>
#include <QList>
#include <QString>

class NamedDays {
public:
    explicit NamedDays(const QString &text);
    qsizetype count() const;       // whatever their years; "5/3" is one
    bool contain(QDate day) const; // without a year they are of each
    bool share(const NamedDays &others) const;
    void forgetUntil(QDate day); // on which a text was made: it often begins with that date

private:
    void addNumbers(const QString &text);
    void addWords(const QString &text);

    struct Day {
        int day, month, year; // 0 when it isn't told
        bool operator==(const Day &) const = default;
    };
    void add(Day day);
    QList<Day> days; // "5/3/2026" may be two
};
