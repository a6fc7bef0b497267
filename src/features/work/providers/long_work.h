#pragma once
// Long work that the user watches and may cancel: research, lookups for many venues, an import, mails. Each kind has
// one place for each tour, where one run goes on at a time; WorkStrip shows it. A tick of a run reaches nobody else.
//
//     inline constexpr NotifierFamily<LongWork> capacityWorkProvider;               // by tour id
//
//     Task<> Enrichment::fetchCapacities(QString tourId) {
//         const WorkRun run = scope.notifier(capacityWorkProvider(tourId)).begin("Looking up capacities...", 40);
//         for (int i = 0; i < 40 && !run.isStopped(); ++i) {
//             co_await lookUp(i, run.stopToken());                                   // stored at once
//             run.tell(i + 1);
//         }
//         run.end("40 capacities found.");
//     }
//
// What was found until a run is stopped stays. A run ends with the variable that holds it; it is stopped when another
// one begins in its place, and when its user signs out.
#include "core/state/scope.h"

#include <QPointer>

#include <stop_token>

struct WorkProgress {
    QString text;            // what is being done
    int done = 0, total = 0; // without a total nobody knows how long it takes
    bool isRunning = false;
    QString message; // at the end, to be told once: see LongWork::takeMessage()
    bool hasFailed = false;

    double fraction() const { return total > 0 ? std::clamp(double(done) / total, 0., 1.) : 0; }
    bool operator==(const WorkProgress &) const = default;
};

class LongWork;

class WorkRun {
public:
    WorkRun(LongWork &work, std::stop_source stop);
    WorkRun(WorkRun &&) noexcept = default;
    ~WorkRun();

    std::stop_token stopToken() const { return stop.get_token(); }
    bool isStopped() const { return stop.stop_requested(); }

    // None of these has an effect once the run is stopped.
    void tell(int done) const;
    void tell(const QString &text) const;
    void tell(const QString &text, int done, int total) const;
    void end(const QString &message = {}) const;
    void fail(const QString &message) const;

private:
    friend class LongWork;
    QPointer<LongWork> work;
    std::stop_source stop{std::nostopstate};
};

class LongWork : public Notifier<WorkProgress> {
    Q_OBJECT
public:
    explicit LongWork(Ref &ref, const QString &key = {});
    ~LongWork() override;
    void started() override;

    WorkRun begin(const QString &text, int total = 0); // stops the run before
    void stop(const QString &message = {});
    QString takeMessage(); // whoever shows it takes it, so that it is told once

private:
    friend class WorkRun;
    template<class F> void tell(const WorkRun &run, F edit) {
        if (!run.isStopped() && run.stop == current) change(edit);
    }
    std::stop_source current{std::nostopstate};
};
