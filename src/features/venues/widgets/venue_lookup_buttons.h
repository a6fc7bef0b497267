#pragma once
// Looks up what the listed venues lack, capacities and places on the map, and says how many that are.
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

#include <QWidget>

#include <array>

class Button;

class VenueLookupButtons : public QWidget {
public:
    VenueLookupButtons(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
    void setVenues(const QList<Shared<Venue>> &listed);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void count();

    QList<Shared<Venue>> venues;
    struct Kind {
        Button *button;
        bool isRunning = false;
    };
    std::array<Kind, 2> kinds;
    bool isReadOnly = false;
};
