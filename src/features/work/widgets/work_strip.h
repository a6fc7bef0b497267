#pragma once
// Shows a long work while it runs: what is being done, how far it is, and "Cancel". Its message at the end comes as a
// snack bar. Without a run it takes no room.
//     column->addWidget(new WorkStrip(scope, capacityWorkProvider(tourId)));
#include "features/work/providers/long_work.h"

#include <QWidget>

class Button;
class QProgressBar;
class TextLabel;

struct WorkStripLook {
    QString stop = "Cancel";
    bool fillsPlace = false; // of what began the work, which is hidden meanwhile
};

class WorkStrip : public QWidget {
    Q_OBJECT
public:
    WorkStrip(Scope &scope, const NotifierFamily<LongWork>::Member &work, const WorkStripLook &look = {},
              QWidget *parent = nullptr);
    void takeFocus(); // before "Cancel": a key too many doesn't stop what has just begun

private:
    void show(const WorkProgress &progress);
    TextLabel *const text;
    QProgressBar *const bar;
    Button *const stop;
};
