#pragma once
// One sheet of a show: which show it is, its key figures, and what it holds. It follows the show, also to another date, and
// says so when that isn't confirmed.
#include "core/state/scope.h"
#include "features/shows/domain/prepared_show.h"
#include "features/shows/widgets/production_metrics_ribbon.h"
#include "features/tours/domain/show_day_data.h"

class EmptyState;
class QVBoxLayout;
class SheetContent;

struct ShowSheetSpec {
    QString title;
    AppIcon icon;
    std::function<QList<ProductionMetricItem>(const ShowSchedule &show)> figures;
    std::function<SheetContent *(const QString &venueKey)> make; // of a confirmed show
};

class ShowSheetPage : public QWidget {
public:
    // onBack: to the itinerary; none where something else leads there.
    ShowSheetPage(Scope &scope, const ShowDayData &show, std::function<void()> onBack, ShowSheetSpec spec);

private:
    void showTour();
    void build(const Tour &tour, const PreparedShow &show);
    void buildHeader(const Tour &tour, const PreparedShow &show);
    void tellAbsence(const PreparedShow &show, bool isReadOnly);
    void confirm(const ItineraryItem &day);

    Scope &scope;
    const QString tourId;
    const Shared<ItineraryItem> opened;
    const std::function<void()> onBack;
    const ShowSheetSpec spec;
    QString shownKey; // of the venue whose sheets are shown
    QStringList told; // by the header
    QVBoxLayout *const column;
    QWidget *sheet = nullptr; // the header with the content
    QWidget *header = nullptr;
    ProductionMetricsRibbon *ribbon = nullptr;
    SheetContent *content = nullptr; // none: the show isn't confirmed
    EmptyState *const absence;
};
