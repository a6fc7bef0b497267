#pragma once
// Picks the file that goes along with a tour's booking inquiries.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"

class Button;
class QBoxLayout;

class PromoPackBox : public Card {
public:
    PromoPackBox(Scope &scope, QString tourId);

private:
    void show(const QString &path);
    Task<> pick();

    Scope &scope;
    const QString tourId;
    QLayout *files;
    Button *const select;
    QWidget *file = nullptr; // the chip of the one that is picked
};

QWidget *makePromoPackChip(const QString &path, const QString &removal, std::function<void()> remove);
void showPromoPackTips(QWidget *context); // what belongs into one
