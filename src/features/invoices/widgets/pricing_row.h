#pragma once
// What one show earns. The fields are stored like all texts of a tour; a price can be copied from one show to others.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/invoices/domain/show_pricing.h"

class Button;
class NumberField;
class TextField;
struct TourText;
template<class T> class CustomDropdown;

using TaxTypeField = CustomDropdown<bool>; // whether the tax is in the amount
TaxTypeField *makeTaxType(std::function<void(bool isInclusive)> onChosen, int padding = 8);

NumberField *makeAmount();
NumberField *makeTaxRate();

class PricingRow : public Card {
public:
    PricingRow(Scope &scope, QString tourId, PricedShow show, std::function<void(const ShowPrice &)> copy);
    void offerPaste(const std::optional<ShowPrice> &copied);
    bool holdsUnreadNumber() const; // which would be lost with the row

private:
    QWidget *makeHeader();
    QWidget *makeFields();
    void keepDescription();
    void keep(NumberField *field, TourText text);
    void showTotal();
    ShowPrice typed() const;
    void change(std::function<Tour(Tour)> change);

    Scope &scope;
    const QString tourId;
    const PricedShow show;
    const std::function<void(const ShowPrice &)> copy;
    std::optional<ShowPrice> copied;
    TaxTypeField *taxType;
    Button *copyButton, *pasteButton;
    TextField *description, *total;
    NumberField *amount, *tax;
};
