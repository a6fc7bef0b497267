#pragma once
// A guest of the account: who that is, whether he has accepted, and in words what he may do.
#include "core/values/records.h"
#include "features/guests/domain/guest.h"

#include <QWidget>

#include <functional>

class Button;
class IconLabel;
class KeyedFlow;
class QCheckBox;
class TextLabel;

QString rowKey(const Guest &guest);

struct GuestActions {
    std::function<void(const Guest &guest)> manage, revoke;
    std::function<void(qint64 guestId, bool on)> select;
};

class GuestRow : public QWidget {
public:
    explicit GuestRow(GuestActions actions);
    void setRecord(const Shared<Guest> &guest);
    void setSelection(std::optional<bool> isSelected); // none: it isn't offered

private:
    QWidget *makeActions();
    void openMenu();

    const GuestActions actions;
    Shared<Guest> guest;
    QCheckBox *const box;
    IconLabel *const sign;
    TextLabel *const name, *const email, *const tours;
    KeyedFlow *const badges;
    Button *menu;
};
