#include "features/papers/widgets/recipient_field.h"

#include "features/tours/providers/tour_notifier.h"

RecipientField::RecipientField(Scope &scope, const QString &tourId, MultiSelectDropdownSpec<QString> spec,
                               QWidget *parent)
    : MultiSelectDropdown(withRules(std::move(spec)), parent), scope(scope), tourId(tourId) {
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
        if (tour.hasValue()) showOffer(**tour.data);
    });
}

void RecipientField::setSelected(const QStringList &keys) {
    MultiSelectDropdown::setSelected(keys);
    if (const auto tour = scope.read(tourProvider(tourId)).value()) showOffer(*tour);
}

MultiSelectDropdownSpec<QString> RecipientField::withRules(MultiSelectDropdownSpec<QString> spec) const {
    spec.allSelectedText = "All";
    spec.isItemDisabled = [this](const QString &key) { return !mayChoose(key, selected()); };
    return spec;
}

void RecipientField::showOffer(const Tour &tour) {
    QList<MultiSelectDropdownItem<QString>> items;
    QStringList gone = selected();
    for (const Recipient &recipient : offeredRecipients(tour)) {
        const QString key = recipient.key();
        labels[key] = recipient.label;
        items.emplaceBack(key, recipient.label);
        gone.removeOne(key);
    }
    for (const QString &key : std::as_const(gone)) {
        if (const auto recipient = recipientWithKey(tour, key)) labels[key] = recipient->label;
        items.emplaceBack(key, labels.value(key, key));
    }
    setItems(items);
}
