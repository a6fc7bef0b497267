#pragma once
// One venue of the shortlist: who it is, how it is reached, when it is free, and what can be done with it. It shows its
// latest state in place: dates that are open, the focus and the menu stay.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/tours/domain/venue.h"

class AppTapArea;
class Button;
class IconLabel;
class InlineVenueScoreBadge;
class Pill;
class QBoxLayout;
class TextLabel;
class VenueContactView;

struct SavedVenueState {
    Shared<Venue> venue;
    qsizetype freeDays = 0; // of the tour
    bool isInItinerary = false;
    bool isFindingContact = false, isFindingDates = false;
    bool isReadOnly = false;
    bool operator==(const SavedVenueState &) const = default;
};

class SavedVenueCard : public Card {
public:
    SavedVenueCard(Scope &scope, QString tourId, SavedVenueState state);
    void setState(const SavedVenueState &now);
    bool isInUse() const; // holds something that the user has opened or begun

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    QLayout *makeHeader();
    QWidget *makeActions();
    QLayout *makeBody();
    QWidget *makeFooter();
    void showState();
    QString mailLabel() const;
    void arrange();
    void openMenu();
    void toggleDates();
    Task<> remove(QString confirmLabel);

    Scope &scope;
    const QString tourId;
    SavedVenueState state;

    class VenueLogo *logo;
    TextLabel *name, *location, *capacity;
    IconLabel *estimated, *chevron;
    Pill *type, *inItinerary, *freeDates, *confirmed;
    Button *mail, *edit, *trash, *menu, *use, *getDates;
    InlineVenueScoreBadge *score;
    VenueContactView *contact;
    QWidget *actions, *finding;
    QWidget *dates = nullptr; // while they are open
    AppTapArea *footer;
    QBoxLayout *column, *body;
};
