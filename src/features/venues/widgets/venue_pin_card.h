#pragma once
// What a venue's pin on the map opens: what is known of the venue, and what can be done with it.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/tours/domain/venue.h"

class Button;
class TextLabel;

class VenuePinCard : public Card {
    Q_OBJECT
public:
    VenuePinCard(Scope &scope, const QString &tourId, QWidget *parent);

    struct Content {
        Shared<Venue> venue;
        bool isInTour = false, isFetchingCapacity = false;
    };
    void setContent(const Content &content);

Q_SIGNALS:
    void addClicked();
    void getCapacityClicked();
    void editClicked();

private:
    QWidget *makeActions();

    TextLabel *const name, *const location, *const mentions, *const capacity;
    QWidget *const fetching;
    Button *const getCapacity, *const add;
};
