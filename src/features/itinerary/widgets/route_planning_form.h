#pragma once
// How the tour travels and how its shows are spread, before the AI endpoint plans an itinerary. What is chosen stays as
// long as the form does. The planning's progress is told by routeWorkProvider(tourId).
#include "core/state/scope.h"
#include "features/itinerary/domain/route_prompt.h"

#include <QWidget>

class RoutePlanningForm : public QWidget {
public:
    RoutePlanningForm(Scope &scope, QString tourId, QWidget *parent = nullptr);

private:
    void addCaption(const QString &text);
    void addChoice(const QString &caption, const QString &hint, QList<std::pair<QString, QString>> choices,
                   QString RouteOptions::*chosen);
    void addNumber(const QString &caption, int least, int most, int RouteOptions::*number);
    void add(QWidget *control); // that a guest who only looks can't change

    Scope &scope;
    const QString tourId;
    RouteOptions options;
    QList<std::function<void()>> refresh; // of the controls, from the options
    bool isFilled = false;
};
