#pragma once
// The note of a day in the itinerary list. A click opens it for writing; what is typed is stored while it is open, and
// it closes when the focus leaves. Escape puts back the note as it was.
#include "core/state/scope.h"

#include <QWidget>

class AppTapArea;
class TextLabel;

class ItineraryNoteField : public QWidget {
public:
    ItineraryNoteField(Scope &scope, QString tourId, qint64 day, QWidget *parent = nullptr);

    void setNote(const QString &written); // without one it takes no room until it is opened
    void setReadOnly(bool on);
    void edit(QWidget *opener); // which gets the focus back

private:
    void closeOnceLeft();
    void close();

    Scope &scope;
    const QString tourId;
    const qint64 day;
    TextLabel *const text;
    AppTapArea *const shown;
    QWidget *opener = nullptr, *editor = nullptr;
};
