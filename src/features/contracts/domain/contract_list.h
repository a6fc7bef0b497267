#pragma once
// A tour's contracts as their page lists them.
#include "features/papers/domain/paper_list.h"

namespace ContractFilter { // keys
inline const QString isSigned = "signed", isAwaited = "pending", isDraft = "not_issued";
}

PaperEntry contractEntry(const SavedDocument &contract);
PaperEntries contractEntries(const Tour &tour); // newest first

// Those that were not issued yet and whose client has an e-mail address, in the same order.
PaperEntries mailableContracts(const Tour &tour);

// What may keep the user from mailing them.
QStringList contractCautions(const PaperEntries &contracts, const Tour &tour);
