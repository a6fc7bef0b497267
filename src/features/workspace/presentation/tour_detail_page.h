#pragma once
#include "features/tours/domain/tour_rights.h"

#include <QMap>
#include <QWidget>

class Scope;

// The pages behind the tabs of an open tour. Each is made when it is first shown, and stays as it was left.
class TourDetailPage : public QWidget {
public:
    TourDetailPage(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    void showTab(TourTab tab);
    void closeTab(TourTab tab); // which he may no longer see

    Scope &scope;
    const QString tourId;
    QMap<TourTab, QWidget *> pages;
};
