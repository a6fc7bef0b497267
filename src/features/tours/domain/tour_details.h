#pragma once
// What a user edits of a tour in one go, and how its dates follow each other while they are chosen.
#include "core/utils/date_format.h"
#include "features/tours/domain/tour_listing.h"

struct TourDates {
    DateSelectionMode mode = DateSelectionMode::Range;
    std::optional<DateTime> start, end;
    QList<DateTime> selected; // in a range none, else all of them
    QList<qint64> ruleDays;   // weekdays, 1 is Monday
    qint64 ruleFrequency = 1; // every n-th week from the start
    bool operator==(const TourDates &) const = default;
};

TourDates inMode(TourDates dates, DateSelectionMode mode); // keeps what means the same in both modes
TourDates withDays(TourDates dates, QList<QDate> days);    // as picked in the calendar
TourDates withRuleDay(TourDates dates, qint64 weekday);    // no longer when it was among them
TourDates withRuleFrequency(TourDates dates, qint64 weeks);

QString problemOf(const TourDates &dates);              // empty when they say on which days the tour is
void write(const TourDates &dates, JsonObject &fields); // of a tour
TourDates datesIn(const JsonObject &fields);

QString textOf(const TourDates &dates, const DateFormat &format);
bool isPast(const TourDates &dates, QDate today); // begins or ends before

QString tourNameProblem(const QString &name, const TourRefs &tours); // empty when there is none

struct TourDetails {
    QString name, artist, tourManager, bookingAgent;
    TourDates dates;
    QString color;

    bool operator==(const TourDetails &) const = default;
    static TourDetails of(const Tour &tour);
    // Only what differs from the tour, as TourListNotifier::editTour takes it: the rest may be newer by now.
    JsonObject changes(const Tour &tour, const QList<Shared<Artist>> &artists) const;
};

// Why they can't be saved; both are empty when they can.
struct TourDetailsProblems {
    QString name, artist;
    bool operator==(const TourDetailsProblems &) const = default;
};
TourDetailsProblems problemsOf(const TourDetails &details, const QString &tourId, TourRefs tours);
