#pragma once
// A tab of a tour, which fills its window.
#include "features/itinerary/itinerary_fixture.h"
#include "features/shared/widgets/dropdown_field.h"

template<class Page> class TabPageFixture : public ItineraryFixture {
protected:
    template<class... More> void showPage(const More &...more) { // in place of the former one
        delete page;
        if (!window.layout()) new QVBoxLayout(&window);
        window.layout()->addWidget(page = new Page(scope, tourId, more...));
        runPending();
    }
    void choose(const QString &name) { // a view, an option
        auto *wanted = findShown<QAbstractButton>(window, name);
        ASSERT_TRUE(wanted) << name;
        wanted->click();
        runPending();
    }
    void pick(const QString &list, int entry) {
        auto *field = findShown<DropdownField>(window, list);
        ASSERT_TRUE(field) << list;
        field->click();
        for (int i = 0; i <= entry; ++i) QTest::keyClick(field, Qt::Key_Down);
        QTest::keyClick(field, Qt::Key_Return);
        field->close();
        runPending();
    }
    Page *page = nullptr;
};
