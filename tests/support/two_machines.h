#pragma once
// Two computers of one user with a web service between them, for tests that tell what becomes of their tours.
#include "core/platform/atomic_file.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "local_service/sample_accounts.h"
#include "support/machine.h"
#include "support/running_service.h"

#include <gtest/gtest.h>

// Ways to change a tour: studio.change(id, renamed("Northern Lights"))
inline TourRepository::Change renamed(const QString &name) {
    return [name](Tour tour) { return tour.name = name, tour; };
}
inline TourRepository::Change withNote(const QString &title, const QString &content = {}) {
    return [=](Tour tour) { return tour.notes << shared(TourNote{.title = title, .content = content}), tour; };
}
inline TourRepository::Change withSaved(const Shared<Venue> &venue) {
    return [venue](Tour tour) { return withSavedVenues(std::move(tour), {venue}); };
}
template<class Edit> TourRepository::Change withFirstVenue(Edit edit) {
    return [edit](Tour tour) {
        Venue venue = *tour.savedVenues.first();
        edit(venue);
        return tour.savedVenues[0] = shared(venue), tour;
    };
}

inline QStringList titles(const TourRef &tour) {
    QStringList titles;
    for (const auto &note : tour->notes) titles << note->title;
    return titles;
}

// While it lives, all disks take so many more files and refuse the next ones.
class FullDisk {
public:
    explicit FullDisk(int filesLeft) : left(filesLeft) {
        QThreadPool::globalInstance()->waitForDone();
        beforeFileWrite = [this](const QString &path) {
            if (left-- <= 0) throw FileError(path + ": no space left on device");
        };
    }
    ~FullDisk() {
        QThreadPool::globalInstance()->waitForDone();
        beforeFileWrite = [](const QString &) {};
    }
    bool hasRefused() const { return left < 0; }

private:
    std::atomic<int> left;
};

class TwoMachines : public testing::Test {
protected:
    QString newTour(Machine &machine, const QString &name = "Northern Lights") {
        return resultOf(machine.tours->createTour(machine.userId(), {{"name", name}, {"artist", "Aurora"}}))->id;
    }
    TourRef uploaded(const QString &tourId) { // none when the web service has no such tour
        const auto *tour = service.state.tour(tourId);
        return tour ? shared(Tour::fromMap(tour->document)) : nullptr;
    }
    bool areHeld(int answers) {
        return runUntil([=, this] { return service.held() == answers; });
    }

    const struct LastTurn { // in which work learns that its machine is gone
        ~LastTurn() { runPending(); }
    } lastTurn;
    RunningService service;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    Machine studio{service, local_service::ownerEmail, clock};
    Machine laptop{service, local_service::ownerEmail, clock};
};
