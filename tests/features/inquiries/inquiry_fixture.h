#pragma once
// A tour with shows that have to be booked, at venues that can be written to, and a mailbox for it:
//     openShows({"Hall", "Barn"});
//     ... emailAllVenues(scope, &window, tourId) ...
//     EXPECT_EQ(recipients(), "hall barn");
#include "features/itinerary/itinerary_fixture.h"
#include "features/settings/providers/settings_notifier.h"
#include "support/mailbox.h"

// Lets the time of the fake clock pass while it lives, so that work with pauses comes to its end.
class PassingTime {
public:
    explicit PassingTime(std::shared_ptr<FakeClock> clock) {
        timer.callOnTimeout([clock] { clock->advance(std::chrono::milliseconds(20)); });
        timer.start(1);
    }

private:
    QTimer timer;
};

class InquiryFixture : public ItineraryFixture {
protected:
    void openShows(const QStringList &venues) {
        ItineraryDays days;
        for (const QString &venue : venues) days << show(int(days.size()) + 2, venue, "Leeds, UK");
        open(days, [](Tour &tour) {
            for (auto &venue : tour.savedVenues) {
                Venue changed = *venue;
                changed.contactEmail = QString(venue->venueName).remove(' ') + "@rooms.example";
                venue = shared(changed);
            }
        });
        signInToMailbox(*machine.secrets);
    }
    void use(const QString &provider) { resultOf(scope.notifier(settingsProvider).setEmailProvider(provider)); }
    QString recipients() { // of all e-mails, in their order
        QStringList names;
        for (const auto &mail : service.state.mails)
            if (mail.to.endsWith("@rooms.example")) names << mail.to.section('@', 0, 0);
        return names.join(' ');
    }
    void settle() { // until the web service has the tour and nothing is left to be told
        for (int i = 0; i < 2; ++i) {
            resultOf(scope.read(tourRepositoryProvider)->syncToCloud(scope.read(signedInUserIdProvider), tourId));
            clock->advance(std::chrono::minutes(1));
            runPending();
        }
    }
    // On another computer. The list is named as the web service calls it.
    void changeThere(QStringView list, const TourNotifier::Change &edit) {
        JsonObject &there = service.state.tour(tourId)->document;
        there.set(list.toString(), edit(Tour::fromMap(there)).toJson()[list]);
    }
    QString contacted() {
        QStringList names;
        for (const auto &venue : tour().savedVenues)
            if (venue->contacted) names << venue->venueName.toLower();
        return names.join(' ');
    }
};
