#pragma once
// What a guest may do on one tour. It opens to show each right.
#include "core/widgets/card.h"
#include "features/guests/domain/guest_access.h"

#include <functional>

class AppTapArea;
class IconLabel;
class PermissionGroup;
class RequestBox;
class SwitchRow;
class TextLabel;

struct TourAccess {
    QString name, artist;
    bool isAssigned = false, isBeingAssigned = false;
    bool isReadOnlyEverywhere = false;
    GuestTourPermissions permissions;
};

struct TourAccessActions {
    std::function<void(bool isAssigned)> assign;
    std::function<void(TourRight right, bool isAllowed)> setRight;
    std::function<void(bool isReadOnly)> setReadOnly;
};

class TourAccessCard : public Card {
public:
    explicit TourAccessCard(TourAccessActions actions);
    void show(const TourAccess &access);

private:
    QWidget *makeHeader();
    void open();
    void showRights();

    const TourAccessActions actions;
    TourAccess access;
    RequestBox *box;
    TextLabel *name, *summary;
    IconLabel *chevron;
    AppTapArea *header;
    QWidget *rights = nullptr; // until it is opened
    SwitchRow *readOnly = nullptr;
    QList<PermissionGroup *> groups;
};
