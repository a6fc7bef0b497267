#pragma once
// The icons that a section of an advance template may have.
#include "core/theme/icons.h"

#include <QList>

#include <optional>

struct SectionIcon {
    QString name; // as it is stored
    AppIcon icon;
    QString meaning;
};
const QList<SectionIcon> &sectionIcons();                // to choose from
AppIcon sectionIcon(const std::optional<QString> &name); // a list for a name that nobody knows
