#include "features/shows/presentation/sheet_pages.h"

#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "features/shows/domain/running_time.h"
#include "features/shows/widgets/sheet_content.h"
#include "features/shows/widgets/sheet_rows.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"

namespace {

using Kind = SheetColumn::Kind;
using Figures = QList<ProductionMetricItem>;

const SheetColumn notes{.name = "Notes", .share = 4, .kind = Kind::Notes, .isBelow = true};

QString number(qint64 count) { return QString::number(count); }

class ListSheet : public SheetContent { // of one list, or of several below each other
public:
    ListSheet(Scope &scope, const ShowPlace &place, const QList<SheetRowsSpec> &lists) {
        auto *column = columnIn(this, Space::l);
        for (const SheetRowsSpec &list : lists) {
            rows << new SheetRows(scope, place, list);
            column->addWidget(rows.last());
        }
        if (lists.size() > 1) return;
        auto *add = new Button("Add " + lists.first().one, {.kind = ButtonKind::filled, .icon = AppIcon::add});
        connect(add, &Button::clicked, rows.first(), &SheetRows::beginRow);
        addition = new QWidget;
        auto *row = new QHBoxLayout(addition);
        row->addWidget(add);
        row->addStretch();
    }
    void tell(const ShowSchedule &show, bool isReadOnly) override {
        for (SheetRows *each : std::as_const(rows)) each->tell(show, isReadOnly);
        if (addition) addition->setVisible(!isReadOnly);
    }
    QWidget *actions() override { return addition; }

private:
    QList<SheetRows *> rows;
    QWidget *addition = nullptr;
};

auto sheetOf(Scope &scope, const ShowDayData &show, const QList<SheetRowsSpec> &lists) {
    return [&scope, tourId = show.tour->id, lists](const QString &venueKey) {
        return new ListSheet(scope, {tourId, venueKey}, lists);
    };
}

// ---- their figures ----

Figures guestFigures(const ShowSchedule &show) {
    qint64 companions = 0;
    for (const auto &guest : show.guestList) companions += guest->plusOnes;
    const qint64 guests = show.guestList.size();
    return {{"Guests", number(guests), "On the list", AppIcon::guest},
            {"Companions", number(companions), "Come with them", AppIcon::personAdd},
            {"At the door", number(guests + companions), "People in all", AppIcon::group}};
}

Figures setlistFigures(const ShowSchedule &show) {
    QStringList durations;
    for (const auto &song : show.setlist) durations << song->duration.value_or(QString());
    const RunningTime sum = runningTime(durations);
    const QString untimed = counted(sum.untimed, "song") + " not counted";
    return {{"Songs", number(show.setlist.size()), "In playing order", AppIcon::musicList},
            {"Running time", inWords(sum.time), sum.untimed == 0 ? "Without breaks" : untimed, AppIcon::timer}};
}

Figures riderFigures(const ShowSchedule &show) {
    return {{"Technical", number(show.riderTechnical.size()), "Requirements", AppIcon::equipment},
            {"Hospitality", number(show.riderHospitality.size()), "Requirements", AppIcon::food}};
}

Figures crewFigures(const ShowSchedule &show) {
    const auto called = std::ranges::count_if(
        show.crewSheet, [](const auto &member) { return !member->callTime.value_or(QString()).trimmed().isEmpty(); });
    return {{"Crew", number(show.crewSheet.size()), "People", AppIcon::crew},
            {"Called", number(called), "Have a call time", AppIcon::clock}};
}

Figures pressFigures(const ShowSchedule &show) {
    const auto photographers = std::ranges::count_if(
        show.pressCredentials, [](const auto &person) { return person->type != PressCredentialType::Press; });
    return {{"Accredited", number(show.pressCredentials.size()), "Media people", AppIcon::press},
            {"Photographers", number(photographers), "May enter the pit", AppIcon::camera}};
}

Figures merchFigures(const ShowSchedule &show) {
    qint64 units = 0;
    for (const auto &item : show.merchItems) units += item->stock;
    return {{"Articles", number(show.merchItems.size()), "For sale", AppIcon::shirt},
            {"In stock", number(units), "Units", AppIcon::layers}};
}

} // namespace

GuestListPage::GuestListPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(scope, show, std::move(onBack),
                    {.title = "Attendees & VIP passes",
                     .icon = AppIcon::guest,
                     .figures = &guestFigures,
                     .make = sheetOf(scope, show,
                                     {{.list = ShowLists::guests,
                                       .columns = {{.name = "Name", .share = 3, .weight = 600},
                                                   {.name = "Companions", .width = 110, .kind = Kind::Number},
                                                   notes},
                                       .one = "Guest",
                                       .invitation = "Add a guest",
                                       .none = "No guests yet."}})}) {}

SetlistPage::SetlistPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(
          scope, show, std::move(onBack),
          {.title = "Tracklist & performance order",
           .icon = AppIcon::musicList,
           .figures = &setlistFigures,
           .make = sheetOf(scope, show,
                           {{.list = ShowLists::songs,
                             .columns = {{.name = "Title", .share = 3, .weight = 600}, {.name = "Duration"}, notes},
                             .one = "Song",
                             .invitation = "Add a song",
                             .none = "No songs yet.",
                             .isOrdered = true}})}) {}

RiderPage::RiderPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(scope, show, std::move(onBack),
                    {.title = "Technical & hospitality requirements",
                     .icon = AppIcon::tasks,
                     .figures = &riderFigures,
                     .make = sheetOf(scope, show,
                                     {{.list = ShowLists::technicalRider,
                                       .columns = {{.name = "Requirement", .share = 1, .kind = Kind::Notes}},
                                       .one = "Requirement",
                                       .invitation = "Add what the stage needs",
                                       .none = "No technical requirements yet.",
                                       .title = "Technical rider",
                                       .isOrdered = true},
                                      {.list = ShowLists::hospitalityRider,
                                       .columns = {{.name = "Requirement", .share = 1, .kind = Kind::Notes}},
                                       .one = "Requirement",
                                       .invitation = "Add what the band needs",
                                       .none = "No hospitality requirements yet.",
                                       .title = "Hospitality rider",
                                       .isOrdered = true}})}) {}

CrewSheetPage::CrewSheetPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(scope, show, std::move(onBack),
                    {.title = "Local crew calls & assignments",
                     .icon = AppIcon::crew,
                     .figures = &crewFigures,
                     .make = sheetOf(scope, show,
                                     {{.list = ShowLists::crew,
                                       .columns = {{.name = "Name", .share = 3, .weight = 600},
                                                   {.name = "Role", .share = 3, .isBelow = true},
                                                   {.name = "Call time"},
                                                   notes},
                                       .one = "Crew Member",
                                       .invitation = "Add somebody",
                                       .none = "Nobody is on the crew sheet yet."}})}) {}

PressAccreditationPage::PressAccreditationPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(scope, show, std::move(onBack),
                    {.title = "Media accreditation & pit access",
                     .icon = AppIcon::press,
                     .figures = &pressFigures,
                     .make = sheetOf(
                         scope, show,
                         {{.list = ShowLists::press,
                           .columns = {{.name = "Name", .share = 3, .weight = 600},
                                       {.name = "Outlet", .share = 3, .isBelow = true},
                                       {.name = "Access",
                                        .width = 130,
                                        .kind = Kind::Choice,
                                        .choices = {{"both", "Press & photo"}, {"press", "Press"}, {"photo", "Photo"}}},
                                       notes},
                           .one = "Accreditation",
                           .invitation = "Add somebody",
                           .none = "Nobody is accredited yet."}})}) {}

MerchSheetPage::MerchSheetPage(Scope &scope, const ShowDayData &show, OnBack onBack)
    : ShowSheetPage(scope, show, std::move(onBack),
                    {.title = "Inventory & settlements",
                     .icon = AppIcon::shirt,
                     .figures = &merchFigures,
                     .make = sheetOf(scope, show,
                                     {{.list = ShowLists::merchandise,
                                       .columns = {{.name = "Article", .share = 3, .weight = 600},
                                                   {.name = "Price"},
                                                   {.name = "Stock", .kind = Kind::Number},
                                                   notes},
                                       .one = "Article",
                                       .invitation = "Add an article",
                                       .none = "No merchandise yet."}})}) {}
