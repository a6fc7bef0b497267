#pragma once
// What the user changes of an advance template before he saves it.
#include "features/settings/domain/advance_template.h"

AdvanceTemplate newAdvanceTemplate();                     // without a name, with the sections that most begin with
AdvanceTemplate duplicateOf(const AdvanceTemplate &form); // the answers to one serve the other
AdvanceTemplate withIds(AdvanceTemplate form);            // what has none gets one
bool hasAllIds(const QList<Shared<AdvanceTemplate>> &forms);
QString problemIn(const AdvanceTemplate &form); // why it can't be saved; empty when it can

// In place of the one with its id, else at this place, or at the end.
AdvanceTemplate withSection(AdvanceTemplate form, const AdvanceSection &section, qsizetype place = -1);
AdvanceTemplate withoutSection(AdvanceTemplate form, const QString &sectionId);
AdvanceTemplate withField(AdvanceTemplate form, const QString &sectionId, const AdvanceField &field,
                          qsizetype place = -1);
AdvanceTemplate withoutField(AdvanceTemplate form, const QString &sectionId, const QString &fieldId);
