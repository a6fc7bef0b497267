#pragma once
// One tour of the signed-in user with its contents. Its state is what is stored, with every change that is on its way
// to the disk already in it; what the disk refuses goes back.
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

class TourRepository;

class TourNotifier : public Notifier<AsyncValue<Shared<Tour>>> {
public:
    using Change = std::function<Tour(Tour latest)>;
    TourNotifier(Ref &ref, const QString &tourId);
    void started() override;

    Task<TourOutcome> change(Change change); // also for a user who signs out meanwhile

private:
    struct Pending {
        Change change;
        bool isStoring = false; // by now what is stored next holds it
    };
    Task<> load();
    void show();

    const std::shared_ptr<TourRepository> repository;
    const QString userId, tourId;
    Shared<Tour> stored;
    QList<std::shared_ptr<Pending>> pending;
};

inline constexpr NotifierFamily<TourNotifier> tourProvider{whileWatched}; // by tour id
