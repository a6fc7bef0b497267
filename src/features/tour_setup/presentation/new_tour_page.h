#pragma once
// Creates a tour from its name, artist and dates.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/new_tour.h"

#include <QWidget>

#include <functional>

class Button;
class SuggestionField;
class TextField;
class TourDatesField;

class NewTourPage : public QWidget {
public:
    // close: takes the tour, or none when the user leaves.
    NewTourPage(Scope &scope, std::function<void(Shared<Tour>)> close, QWidget *parent = nullptr);
    bool holdsInput() const;

private:
    bool isNew(const Artist &artist) const;
    Task<bool> isTaken(QString name); // as far as the web service tells soon
    std::optional<NewTour> told();    // none, with the reasons at the fields, when something is missing
    Task<> create();

    Scope &scope;
    const std::function<void(Shared<Tour>)> close;
    TextField *const name;
    SuggestionField *const artist;
    TourDatesField *const dates;
    Button *const done;
};
