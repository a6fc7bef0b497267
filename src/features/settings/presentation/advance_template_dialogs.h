#pragma once
// What the editor of advance templates asks for: a section with its icon, and a field with its type.
#include "core/async/task.h"
#include "core/theme/icons.h"
#include "features/settings/domain/advance_template.h"

class QWidget;

struct AdvanceFieldType {
    QString stored, choice, badge;
    AppIcon icon;
};
const AdvanceFieldType &fieldTypeOf(const QString &stored); // that of a short text for what is none of them

// As it was with what the user entered; a new one when none is given.
Task<std::optional<AdvanceSection>> askForSection(QWidget *context, std::optional<AdvanceSection> section = {});
Task<std::optional<AdvanceField>> askForField(QWidget *context, std::optional<AdvanceField> field = {});
