#pragma once
// Heads those of a list that belong together: whose they are, and how many or how much.
#include "core/theme/icons.h"

#include <QWidget>

class IconLabel;
class Pill;
class TextLabel;

class GroupHeader : public QWidget {
public:
    GroupHeader();
    void show(AppIcon sign, const QString &name, const QString &count);

private:
    IconLabel *const icon;
    TextLabel *const title;
    Pill *const badge;
};
