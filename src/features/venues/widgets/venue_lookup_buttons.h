#pragma once
// Looks up what the listed venues lack, capacities and places on the map, and says how many that are.
#include "core/state/scope.h"
#include "features/venues/domain/venue_list.h"

#include <QWidget>

#include <array>

class Button;

class VenueLookupButtons : public QWidget {
public:
    VenueLookupButtons(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
    void setVenues(const ListedVenues &listed);

private:
    void arrange();

    struct Kind {
        Button *button;
        QList<Shared<Venue>> lacking;
        bool isRunning = false;
    };
    std::array<Kind, 2> kinds;
    bool isReadOnly = false;
};
