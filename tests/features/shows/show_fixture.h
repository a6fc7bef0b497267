#pragma once
// A confirmed show on 3 March 2026 at the Hall in Leeds, which a signed-in user prepares:
//     prepare([](ShowSchedule &show) { show.guestList << guest("Sofia"); });
//     showSheet(new GuestListPage(scope, opened()));
#include "features/itinerary/itinerary_fixture.h"
#include "features/shows/domain/prepared_show.h"
#include "features/tours/domain/show_day_data.h"
#include "features/tours/domain/show_sheets.h"

class ShowFixture : public ItineraryFixture {
protected:
    void prepare(const ShowEdit &edit = {}, ItineraryDays days = {}) {
        if (days.isEmpty()) days = {show(3, "Hall", "Leeds, UK"), day(4, dayOff)};
        open(days);
        change([&edit](Tour tour) {
            tour = withShowConfirmed(std::move(tour), 3, true);
            return edit ? withShow(std::move(tour), "Hall-Leeds, UK", edit) : tour;
        });
    }
    ShowDayData opened(int advanceTab = 0) {
        const auto tour = scope.read(tourProvider(tourId)).value();
        return {itineraryOf(*tour).first(), tour, advanceTab};
    }
    template<class W> W *showPage(W *page) { // over the whole window
        put(page);
        window.layout()->setContentsMargins(0, 0, 0, 0);
        static_cast<QBoxLayout *>(window.layout())->setStretch(0, 1);
        delete window.layout()->takeAt(1); // what keeps others at the top
        runPending();
        return page;
    }
    const ShowSchedule &stored() { return *(schedule = showAt(tour(), "Hall-Leeds, UK")); }

private:
    Shared<ShowSchedule> schedule;
};

inline Shared<GuestEntry> guest(const QString &name, int companions = 0, const QString &notes = {}) {
    return shared(
        GuestEntry{.name = name, .plusOnes = companions, .notes = notes.isEmpty() ? std::optional<QString>() : notes});
}
inline Shared<SetlistSong> song(const QString &title, const QString &duration) {
    return shared(SetlistSong{.title = title, .duration = duration});
}
