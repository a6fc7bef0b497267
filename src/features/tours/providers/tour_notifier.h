#pragma once
// One tour of the signed-in user with its contents. Its state is what is stored, with every change that is on its way
// to the disk already in it; what the disk refuses goes back. When it is opened, and when the user comes back to it after
// a pause, what other machines stored is fetched.
//
//     scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) { ... });
//     const TourOutcome outcome = co_await scope.notifier(tourProvider(tourId)).change([id](Tour tour) {
//         tour.notes.removeIf([&id](const auto &note) { return note->id == id; });
//         return tour;
//     });
//
// The function is handed the latest tour, maybe several times: ids and the present moment are made before it.
#include "features/tours/domain/tour.h"
#include "features/tours/providers/tour_outcome.h"

#include <QPointer>

class TourRepository;

class TourNotifier : public Notifier<AsyncValue<Shared<Tour>>> {
public:
    using Change = std::function<Tour(Tour latest)>;
    TourNotifier(Ref &ref, const QString &tourId);
    void started() override;

    Task<TourOutcome> change(Change change);

    // For those who may still have something to store when its user has signed out.
    static std::shared_ptr<TourNotifier> keep(Scope &scope, const QString &tourId);

private:
    struct Pending {
        Change change;
        bool isStoring = false; // by now what is stored next holds it
    };
    Task<> open();
    Task<> load(); // as this machine has it
    Task<> syncTourDataInBackground();
    void show();

    const QPointer<TourRepository> repository; // whoever keeps this beyond the program's end keeps no store running
    const QString userId, tourId;
    Shared<Tour> stored;
    QList<std::shared_ptr<Pending>> pending;
};

inline constexpr NotifierFamily<TourNotifier> tourProvider{whileWatched}; // by tour id
