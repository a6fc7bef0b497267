#pragma once
// What a sheet holds below its header and figures, and what it puts into the header.
#include <QWidget>

struct ShowSchedule;

class SheetContent : public QWidget {
public:
    virtual void tell(const ShowSchedule &show, bool isReadOnly) = 0; // now, and whenever it has changed
    virtual QList<QWidget *> chips() { return {}; }
    virtual QWidget *actions() { return nullptr; }
};
