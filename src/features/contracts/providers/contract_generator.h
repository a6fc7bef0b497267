#pragma once
// Writes a contract for each of several recipients and stores it with the tour. It goes on whatever is shown meanwhile;
// contractWorkProvider tells how far it is, and stops it.
//
//     const ContractReport report = co_await scope.notifier(contractGeneratorProvider(tourId)).generate(order);
//     if (!report.isComplete()) tell(report.summary());
#include "core/async/task.h"
#include "features/contracts/domain/contract_form.h"
#include "features/papers/domain/tour_papers.h"
#include "features/work/providers/long_work.h"

struct ContractOrder {
    ContractTemplate document;
    QString category;
    ContractForm form;
    QStringList recipients;     // their keys
    bool mayNameOthers = false; // the user knows that a text speaks of one of them, and leaves it so
    bool operator==(const ContractOrder &) const = default;
};

struct ContractReport {
    int made = 0;
    QStringList left; // the keys of those who got none
    QString problem;  // why the first of them didn't
    bool namesOthers = false; // he would have got a text that speaks of another
    bool isComplete() const { return left.isEmpty(); }
    QString summary() const;
};

struct MadeContract {
    PaperKey key;
    ContractTemplate document;
    QString category, recipient; // his key
    JsonObject values;           // of its fields
    bool operator==(const MadeContract &) const = default;
};

// Whether the same contract for the same recipient was made just now, and is still there.
bool isRepeated(const ContractOrder &order, const std::optional<MadeContract> &last, const Tour &tour);

class ContractGenerator : public Notifier<std::optional<MadeContract>> { // the last one since a synchronisation
public:
    ContractGenerator(Ref &ref, QString tourId);
    using OnMade = std::function<void(const QString &recipient)>; // his contract is stored
    Task<ContractReport> generate(ContractOrder order, OnMade onMade = {});

private:
    Task<> make(ContractOrder order, QString key, std::stop_token stop); // for this recipient; throws why it can't
    const QString tourId;
};

inline constexpr NotifierFamily<ContractGenerator> contractGeneratorProvider; // by tour id
inline constexpr NotifierFamily<LongWork> contractWorkProvider;               // by tour id
