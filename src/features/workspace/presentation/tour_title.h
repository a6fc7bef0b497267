#pragma once
// The name of the open tour with its edit button, and below it who is on the road and when. In a narrow window it says
// less.
#include "core/state/scope.h"
#include "features/workspace/domain/tour_heading.h"

#include <QWidget>

class Pill;
class ScrollRow;
class TextLabel;

class TourTitle : public QWidget {
public:
    TourTitle(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    void show(const TourHeading &heading);
    void setWide(bool wide);
    void refresh();

    TourHeading heading;
    bool isWide = true;
    TextLabel *const name, *const artist, *const people;
    class EditButton *const edit;
    Pill *const completed;
    ScrollRow *const peopleRow;
    class QSpacerItem *const gap; // between name and edit button
};
