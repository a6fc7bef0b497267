#pragma once
// What the research runs of a tour have in common. Each run is a notifier of its own: it ends with the application, and
// one that is stopped may finish its work beside the next.
#include "core/async/task.h"
#include "features/research/application/agent_service.h"
#include "features/tours/data/tour_key.h"
#include "features/tours/data/tour_repository.h"
#include "features/venues/domain/research_rules.h"
#include "features/work/providers/long_work.h"

class ResearchRun : public Notifier<TourKey> {
public:
    ResearchRun(Ref &ref, const QString &name); // see newRunOf()

protected:
    void begin(const QString &text);             // first of all
    Task<QList<Shared<Venue>>> knownVenuesNow(); // by the tour and its tables
    // Of those that lack one and lie where the user looks; each venue is asked for once in a run.
    Task<> findCapacities(bool readsPages, int progress);
    Task<> showFindings(); // in the lists

    Task<Shared<Tour>> tour() { return repository->getTour(key().userId, key().tourId); }
    Task<ResearchFilter> filter();
    void tell(const QString &text, int percent) const { work->tell(text, percent, 100); }
    bool isStopped() const { return work->isStopped(); }
    Task<bool> hasTour(); // else it was deleted, and nobody needs what is found
    std::stop_token stop() const { return work->stopToken(); }

    const TourKey &key() const { return state(); }
    const std::shared_ptr<TourRepository> repository;
    const std::shared_ptr<AgentService> agent;
    std::optional<WorkRun> work;

private:
    QSet<QString> asked; // keys
};

QString newRunOf(const QString &tourId);
