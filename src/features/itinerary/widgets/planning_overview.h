#pragma once
// What comes next on the tour, as a card through which the user leafs; without any show an invitation to plan one.
//     auto *overview = new PlanningOverview({.reviewItinerary = ..., .findVenues = ...});
//     overview->setData(PlanningOverviewData::fromItinerary(days, today), format, hasVenues);
#include "core/widgets/card.h"
#include "features/itinerary/domain/planning_overview_data.h"

class Button;
class IconLabel;
class TextLabel;

class PlanningOverview : public QWidget {
    Q_OBJECT
public:
    struct Actions {
        std::function<void()> reviewItinerary, findVenues;
    };
    explicit PlanningOverview(Actions actions, QWidget *parent = nullptr);

    void setData(const PlanningOverviewData &data, const DateFormat &format, bool hasVenues);
    void setMayFindVenues(bool may);

protected:
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    Card *makeCard();
    Card *makeInvitation();
    void arrange(bool wide);
    void showEntry();
    void fillWindow();
    void leaf(int entries);

    const Actions actions;
    std::optional<PlanningOverviewData> data;
    DateFormat format;
    int activeIndex = 0;
    std::optional<bool> isWide;
    struct {
        double x = 0;
        quint64 startedAt = 0; // in milliseconds
    } swipe;

    TextLabel *label, *title, *subtitle, *confirmations, *status, *invitation;
    IconLabel *statusIcon;
    QWidget *statusRow, *entry;
    Button *review, *previous, *next, *findVenues;
    Card *const card, *const empty;
};
