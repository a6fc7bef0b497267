#pragma once
// On which days something is on at a venue, as the two gig-listing sites tell it. A day is the one that is written there,
// whatever the zone.
#include <QDate>
#include <QList>
#include <QString>

#include <optional>

QDate writtenDay(const QString &text); // of "2026-03-01T20:00+02:00"; invalid when that is no moment

// Each once, in order.
QList<QDate> busyDatesOnSongkick(const QString &html);
QList<QDate> busyDatesOnBandsintown(const QString &html);

// Where another page of the same calendar lies on the first site; empty when this one has no link to it.
QString calendarPage(const QString &html, int number);

// The days on which a show would fit the tour: all from the first to the last, or the chosen ones.
QList<QDate> candidateDates(QDate first, QDate last, QList<QDate> chosen = {});
QList<QDate> freeDates(const QList<QDate> &candidates, const QList<QDate> &busy);
