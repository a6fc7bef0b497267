#pragma once
// What was typed for all recipients of a contract may be of one of them: "VERANSTALTER" names Hall, "DATUM" is the
// night there, and the contract is for the club.
//     othersDetails(form, fields, {club}, tour) // "\"VERANSTALTER\" and \"DATUM\" speak of Hall"
#include "features/contracts/domain/contract_form.h"

// Nothing when all is right for these recipients.
QString othersDetails(const ContractForm &form, const QList<ContractField> &fields, const Recipients &recipients,
                      const Tour &tour);
