#pragma once
// The contract that is being written for a tour. What is chosen and typed stays until the contracts are made or it is
// given up, whatever is shown meanwhile.
//
//     auto &contract = scope.notifier(contractDraftProvider(tourId));
//     contract.chooseRecipients({manualEntry});
//     contract.choose(category, subCategory, document);
//     contract.type("ARTIST_FEE", "$500");
//     const ContractReport report = co_await contract.generate();
#include "features/contracts/providers/contract_generator.h"

struct ContractDraft {
    QStringList recipients; // their keys
    QString category, subCategory;
    std::optional<ContractTemplate> document;
    ContractForm form;
    QString warning = {};           // that texts for all speak of one recipient; who then leaves them so means it
    QString shownRecipient() const; // whose details the form shows; "" while nobody is chosen
    ContractOrder order() const;
    static ContractDraft fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ContractDraft &) const = default;
};

class ContractDraftNotifier : public Notifier<ContractDraft> {
public:
    ContractDraftNotifier(Ref &ref, QString tourId);

    void chooseRecipients(const QStringList &keys); // the contract is to be chosen again then
    void choose(const QString &category, const QString &subCategory = {},
                const std::optional<ContractTemplate> &document = {});
    void type(const QString &key, const QString &text);
    Task<ContractReport> generate(); // those who got none stay chosen
    void discard();

private:
    void put(ContractDraft next);
    const QString tourId;
};

inline constexpr NotifierFamily<ContractDraftNotifier> contractDraftProvider; // by tour id
