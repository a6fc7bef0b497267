#include "features/invoices/widgets/show_pricing_view.h"

#include "features/itinerary/itinerary_fixture.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

class ShowPricingViewTest : public ItineraryFixture {
protected:
    void openView() {
        open({show(3, "Hall", "Leeds, UK"), day(4, dayOff), show(5, "Club", "York, UK")},
             [](Tour &tour) { tour = withShowPrice(tour, 3, {.price = 500, .taxes = 20, .description = "Solo"}); });
        openAgain();
    }
    void openAgain() { view = put(new ShowPricingView(scope, tourId)); }
    QLineEdit *fieldIn(int row, const QString &name) { // above the rows is the master section
        QList<QLineEdit *> fields;
        for (auto *each : view->findChildren<QLineEdit *>())
            if (each->accessibleName() == name && each->isVisible()) fields << each;
        return fields.value(row);
    }
    void type(int row, const QString &name, const QString &text) {
        QLineEdit *field = fieldIn(row, name);
        ASSERT_TRUE(field) << name;
        field->setFocus();
        field->selectAll();
        QTest::keyClick(field, Qt::Key_Delete);
        QTest::keyClicks(field, text);
    }
    void waitFor(const std::function<bool()> &condition) { ASSERT_TRUE(runUntil(condition)); }
    QString prices() {
        QStringList prices;
        for (const auto &day : itineraryOf(tour()))
            if (isShow(*day))
                prices << (day->agreedPrice ? QString::number(*day->agreedPrice) : "-") + '+' +
                              (day->taxes ? QString::number(*day->taxes) : "-") + (day->isTaxInclusive ? "i" : "");
        return prices.join(' ');
    }
    ShowPricingView *view = nullptr;
};

TEST_F(ShowPricingViewTest, WhatIsTypedIsStoredAfterAPauseAndStaysAsTyped) {
    openView();
    EXPECT_EQ(fieldIn(1, "Amount")->text(), "500");
    EXPECT_EQ(fieldIn(0, "Total")->text(), "600.00");
    EXPECT_EQ(fieldIn(1, "Description")->text(), "Performance Fee Mar 5");
    type(2, "Amount", "12.");
    clock->advance(std::chrono::seconds(1));
    waitFor([this] { return prices() == "500+20 12+-"; });
    runPending();
    EXPECT_EQ(fieldIn(2, "Amount")->text(), "12.");
    QTest::keyClicks(fieldIn(2, "Amount"), "50");
    type(1, "Amount", "");
    EXPECT_EQ(fieldIn(2, "Amount")->text(), "12.50");
    EXPECT_EQ(fieldIn(0, "Total")->text(), "");
    type(1, "Tax %", "7");
    waitFor([this] { return prices() == "-+20 12.5+-"; });
    EXPECT_EQ(fieldIn(1, "Amount")->text(), "") << "it is empty from then on";
    screenshot("show_pricing", window, {{1200, 700}, {400, 1000}});
}

TEST_F(ShowPricingViewTest, SumsHaveTwoDecimalsOrNoneAndRatesAllOfTheirs) {
    openView();
    type(1, "Amount", "500,5");
    QTest::keyClick(fieldIn(1, "Amount"), Qt::Key_Return);
    EXPECT_EQ(fieldIn(1, "Amount")->cursorPosition(), 6) << "what he types on doesn't come between the digits";
    type(1, "Tax %", "8,875");
    type(2, "Amount", "80.5");
    fieldIn(1, "Description")->setFocus();
    waitFor([this] { return prices() == "500.5+8.875 80.5+-"; });
    for (const bool isOpenedAgain : {false, true}) {
        if (isOpenedAgain) openAgain();
        EXPECT_EQ(fieldIn(1, "Amount")->text(), "500.50");
        EXPECT_EQ(fieldIn(1, "Tax %")->text(), "8.875");
        EXPECT_EQ(fieldIn(2, "Amount")->text(), "80.50");
    }
}

TEST_F(ShowPricingViewTest, APriceThatCantBeReadIsToldAndNeverStored) {
    openView();
    type(1, "Amount", "1.25");
    clock->advance(std::chrono::seconds(1));
    waitFor([this] { return prices() == "1.25+20 -+-"; });
    QTest::keyClicks(fieldIn(1, "Amount"), "0");
    type(2, "Amount", "CHF 1'250.50");
    EXPECT_TRUE(says("Write 1250 or 1.25"));
    waitFor([this] { return prices() == "-+20 -+-"; });
    type(0, "Amount", "-300");
    press("Apply to All");
    EXPECT_TRUE(says("Must be > 0"));
    screenshot("show_pricing_unread", window, {{1200, 700}, {400, 1000}});
    waitFor([this] { return prices() == "-+20 1250.5+-"; });
    runPending();
    EXPECT_EQ(fieldIn(1, "Amount")->text(), "1.250") << "he mends it there";
    EXPECT_EQ(fieldIn(2, "Amount")->text(), "1250.50");
}

TEST_F(ShowPricingViewTest, LeavingStoresWhatWasJustTypedForItsShow) {
    openView();
    type(2, "Amount", "80");
    change([](Tour tour) { return withDaysExchanged(tour, 4, 5); });
    runPending();
    waitFor([this] { return prices() == "500+20 80+-"; });
    QTest::keyClicks(QApplication::focusWidget(), "0");
    clock->advance(std::chrono::seconds(1));
    resultOf(scope.read(tourRepositoryProvider)->idle());
    EXPECT_EQ(prices(), "500+20 80+-") << "what he types on is no other show's fee";
    type(0, "Description", "Duo");
    delete view;
    waitFor([this] { return itineraryOf(tour()).first()->pricingDescription == "Duo"; });
}

TEST_F(ShowPricingViewTest, WhoPricesAShowIsToldWhenSomebodyRemovesIt) {
    openView();
    type(1, "Amount", "700");
    change([](Tour tour) { return withActivity(tour, 5, dayOff); });
    runPending();
    EXPECT_FALSE(says("is no longer in the plan")) << "it is another one";
    change([](Tour tour) { return withActivity(tour, 3, dayOff); });
    EXPECT_TRUE(runUntil(
        [this] { return says("The show at Hall on Mar 3 is no longer in the plan, and its price went with it."); }));
}

TEST_F(ShowPricingViewTest, APriceIsCopiedAndAppliedToAll) {
    openView();
    type(1, "Amount", "700");
    findShown<Button>(window, [this](const Button &each) {
        return isNamed(each, "Copy pricing") &&
               each.mapTo(view, QPoint()).y() < fieldIn(1, "Amount")->mapTo(view, QPoint()).y();
    })->click();
    runPending();
    type(2, "Tax %", "5");
    press("Paste pricing");
    waitFor([this] { return prices() == "700+20 700+20"; });

    type(0, "Tax %", "19");
    press("Apply to All");
    waitFor([this] { return prices() == "700+19 700+19"; });
    waitFor([this] { return button("Undo"); });
    press("Undo");
    waitFor([this] { return prices() == "700+20 700+20"; });
}

TEST_F(ShowPricingViewTest, WhoOnlyLooksChangesNothing) {
    openView();
    scope.provide(tourRightsProvider(tourId), {.isReadOnly = true});
    runPending();
    for (const char *name : {"Apply to All", "Copy pricing", "Paste pricing"}) EXPECT_FALSE(button(name)) << name;
    EXPECT_FALSE(findShown<QWidget>(window, "Tax Type"));
    QTest::mouseClick(fieldIn(0, "Amount"), Qt::LeftButton);
    EXPECT_FALSE(fieldIn(0, "Amount")->hasFocus());
    change([](Tour tour) { return tour.tourPlans.clear(), tour; });
    runPending();
    EXPECT_TRUE(says("No active tour plan found in the Plan tab."));
}

} // namespace
