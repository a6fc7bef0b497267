#pragma once
// The cities in which a tour looks for venues, and the search in those that are new.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/venues/domain/research_choices.h"

#include <QWidget>

class Button;
class KeyedFlow;
class LimitField;

class CityFinder : public QWidget {
public:
    CityFinder(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    Task<QStringList> citiesNamed(QString text);
    QWidget *makeField();
    QWidget *makeChip(const QString &city);
    void refresh();

    Scope &scope;
    const QString tourId;
    KeyedFlow *const cities;
    QWidget *const noCities;
    LimitField *const limit;
    Button *const find;
};
