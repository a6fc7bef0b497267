#pragma once
// A row that leads to something: what that is, and what there is to know of it.
#include "core/theme/icons.h"
#include "features/shared/widgets/app_tap_area.h"

class Card;
class TextLabel;

class LinkRow : public AppTapArea {
public:
    LinkRow(AppIcon icon, const QString &title, const QString &description = {}, QWidget *parent = nullptr);
    void setDescription(const QString &text);

private:
    LinkRow(Card *face, AppIcon icon, const QString &title, const QString &description, QWidget *parent);
    TextLabel *description;
};
