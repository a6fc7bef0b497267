#pragma once
// The fee of every show in the plan in use, one by one or all at once.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/invoices/domain/show_pricing.h"

#include <QWidget>

class LazyRows;

class ShowPricingView : public QWidget {
public:
    ShowPricingView(Scope &scope, QString tourId);

private:
    QWidget *makeMaster();
    QWidget *makeRow(int place);
    void showTour(const Tour &tour);
    void tellOfRemoval(const Tour &tour); // of the show that the user is pricing
    void offerPaste();
    Task<> applyToAll(ShowPrice price);

    Scope &scope;
    const QString tourId;
    PricedShows shows;
    QHash<PricedShow, qint64> keys; // rows are known by them
    std::optional<ShowPrice> copied;
    QWidget *const absence, *const master;
    LazyRows *const rows;
};
