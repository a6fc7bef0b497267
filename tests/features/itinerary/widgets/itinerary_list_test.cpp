#include "features/itinerary/widgets/itinerary_list.h"

#include "core/widgets/scroll_view.h"
#include "features/itinerary/itinerary_fixture.h"
#include "features/itinerary/widgets/day_card.h"
#include "features/itinerary/widgets/itinerary_actions.h"
#include "features/itinerary/widgets/itinerary_options.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/plan_dates.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/show_sheets.h"

#include <QScrollBar>

namespace {

class ItineraryListTest : public ItineraryFixture {
protected:
    void openList(const ItineraryDays &days, std::function<void(Tour &)> edit = {}) {
        open(days, edit);
        auto *page = new QWidget;
        auto *column = new QVBoxLayout(page);
        column->addWidget(new ItineraryList(scope, tourId,
                                            {.inquire = [this](const auto &day) { opened << day->venueName; },
                                             .replaceVenue = [](const auto &) {},
                                             .openMessages = [](const auto &) {},
                                             .prepareShow = [this](const auto &day) { opened << day->venueName; }}));
        column->addStretch();
        view = new ScrollView(page);
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        delete window.layout();
        (new QVBoxLayout(&window))->addWidget(view);
        runPending();
    }
    static ItineraryDays fortnight() {
        ItineraryItem late = *show(3, "The Night Owl", "Leeds, UK");
        late.summary = "The room fills late; the support may take its time. Load in through the yard behind the house.";
        late.notes = "Keys at the bar";
        return {day(2, travelDay, "Leeds, UK"), shared(late),
                show(4, "Harbour Hall with a rather long name", "York, UK"), day(5, dayOff, "York, UK"),
                day(6, promoDay, "Hull, UK")};
    }
    QList<DayCard *> cards() const {
        QList<DayCard *> found;
        for (QWidget *each : window.findChildren<QWidget *>())
            if (auto *card = dynamic_cast<DayCard *>(each); card && card->isVisible()) found << card;
        std::ranges::sort(found, {}, &DayCard::day);
        return found;
    }
    QWidget *handleOf(int day) { return findShown<QWidget>(window, QString("Move day %1").arg(day)); }

    ScrollView *view = nullptr;
    QStringList opened;
};

TEST_F(ItineraryListTest, ShowsTheDaysWithWhatCanBeDone) {
    openList(fortnight(), [](Tour &tour) {
        tour.documents = {shared(SavedDocument{.id = 1, .clientName = "The Night Owl", .issuedStatus = "signed"})};
        tour.invoices = {shared(Invoice{.invoiceNumber = "7", .toName = "The Night Owl"})};
        tour = withShowConfirmed(tour, 3, true);
    });
    EXPECT_EQ(cards().size(), 5);
    screenshot("itinerary-list", window, {{1000, 900}, {400, 900}});
    press("Prepare for Show");
    EXPECT_EQ(opened, QStringList("The Night Owl"));
    findShown<Button>(window, "Unconfirmed")->click();
    EXPECT_EQ(showsOf(tour()), "3 The Night Owl! 4 Harbour Hall with a rather long name!") << "at once";
}

TEST_F(ItineraryListTest, AGuestSeesOnlyThePapersOfHisTabs) {
    openList(fortnight(), [](Tour &tour) {
        tour.documents = {shared(SavedDocument{.id = 1, .clientName = "The Night Owl"})};
        tour.invoices = {shared(Invoice{.invoiceNumber = "7", .toName = "The Night Owl"})};
    });
    EXPECT_TRUE(says("Contract: "));
    resultOf(scope.notifier(settingsProvider).setAllowGuestContracts(false));
    AppUser guest = *scope.read(signedInUserProvider);
    guest.assignedTours = {tourId};
    scope.notifier(authStateProvider).updateUser(guest);
    runPending();
    EXPECT_FALSE(says("Contract: ")) << "which he could also have changed";
    EXPECT_TRUE(says("Invoice: "));
}

TEST_F(ItineraryListTest, TabFollowsTheEye) {
    openList(fortnight(), [](Tour &tour) {
        tour.invoices = {shared(Invoice{.invoiceNumber = "7", .toName = "The Night Owl"})};
        tour = withShowConfirmed(tour, 3, true);
    });
    handleOf(3)->setFocus();
    QStringList stops;
    while (QApplication::focusWidget() != handleOf(4) && stops.size() < 12) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        const auto *stop = QApplication::focusWidget();
        const auto *text = qobject_cast<const QAbstractButton *>(stop);
        stops << (text && !text->text().isEmpty() ? text->text() : stop->accessibleName());
    }
    EXPECT_EQ(stops.join(", "),
              "Not Contacted, Confirmed, Options of this show, Add Note, Keys at the bar, Prepare for "
              "Show, Landing Page, Not Issued, Move day 4");
}

TEST_F(ItineraryListTest, AllShowsAreMarkedAtOnce) {
    openList(fortnight(), [](Tour &tour) { tour.savedVenues.removeLast(); });
    put(new ItineraryOptions(scope, tourId, {}));
    const auto choose = [this](const QString &entry) {
        press("Tour Itinerary Options");
        auto *menu = window.findChild<QMenu *>();
        ASSERT_TRUE(menu);
        for (QAction *action : menu->actions())
            if (action->text() == entry) action->trigger();
        menu->close();
        runPending();
    };
    choose("Mark all as confirmed");
    EXPECT_EQ(showsOf(tour()), "3 The Night Owl! 4 Harbour Hall with a rather long name");
    EXPECT_TRUE(runUntil([this] { return says("it. All others are confirmed now."); }));
    screenshot("all-shows-confirmed", window, {{1000, 700}, {400, 700}});
    press("Undo");
    EXPECT_EQ(showsOf(tour()), "3 The Night Owl 4 Harbour Hall with a rather long name");
    choose("Mark all as contacted");
    EXPECT_TRUE(tour().savedVenues.first()->contacted);
    ASSERT_TRUE(runUntil([this] { return says("The venues of all shows are marked as contacted."); }));
    press("Undo");
    EXPECT_FALSE(tour().savedVenues.first()->contacted);
    choose("Mark all as contacted");
    change([](Tour tour) { return withAllContacted(std::move(tour), false); }); // somebody else
    ASSERT_TRUE(runUntil([this] { return button("Undo"); }));
    press("Undo");
    EXPECT_TRUE(says("This has been changed again since"));
}

TEST_F(ItineraryListTest, ANoteIsWrittenInPlaceWhateverChangesAroundIt) {
    openList(fortnight());
    findShown<Button>(window, "Add Note")->click(); // of the last day
    ASSERT_TRUE(field("Note"));
    QTest::keyClicks(field("Note"), "Radio at 10");
    change([](const Tour &tour) { return withDayNote(withShowConfirmed(tour, 3, true), 6, "Later"); });
    ASSERT_TRUE(field("Note")->hasFocus());
    QTest::keyClick(field("Note"), Qt::Key_Return);
    runPending();
    EXPECT_FALSE(field("Note"));
    EXPECT_EQ(QApplication::focusWidget(), findShown<Button>(window, "Add Note")) << "the keyboard goes on there";
    EXPECT_EQ(itineraryOf(tour()).last()->notes, "Radio at 10");
    EXPECT_TRUE(says("Radio at 10"));
}

TEST_F(ItineraryListTest, TheKeysAfterANoteChangeNoShow) {
    openList(fortnight());
    const auto pressKeys = [](const QList<Qt::Key> &keys) {
        for (const Qt::Key key : keys) {
            QTest::keyClick(QApplication::focusWidget(), key);
            runPending();
        }
    };
    const auto note = [this] { return findShown<QAbstractButton>(window, *itineraryOf(tour())[1]->notes); };
    const QString shows = showsOf(tour());
    for (const int width : {400, 768, 1080, 1440}) {
        window.resize(width, 900);
        runPending();
        QTest::mouseClick(note(), Qt::LeftButton);
        QTest::keyClicks(field("Note"), "!");
        pressKeys({Qt::Key_Return});
        EXPECT_TRUE(note() && note()->hasFocus()) << width;
        pressKeys({Qt::Key_Space});
        ASSERT_TRUE(field("Note")) << "it is opened again, at " << width;
        if (width < 768) {
            pressKeys({Qt::Key_Tab});
            EXPECT_TRUE(button("Save Note") && button("Save Note")->hasFocus());
            pressKeys({Qt::Key_Return});
            EXPECT_FALSE(field("Note"));
        }
        pressKeys({Qt::Key_Escape});
        EXPECT_EQ(showsOf(tour()), shows) << width;
    }
    EXPECT_EQ(itineraryOf(tour())[1]->notes, "Keys at the bar!!!!");

    window.resize(400, 900);
    runPending();
    QTest::mouseClick(note(), Qt::LeftButton);
    type("Note", "");
    pressKeys({Qt::Key_Return, Qt::Key_Space, Qt::Key_Return});
    EXPECT_EQ(itineraryOf(tour())[1]->notes, "");
    EXPECT_EQ(showsOf(tour()), shows) << "what opened it is gone";
    EXPECT_EQ(QApplication::focusWidget()->accessibleName(), cards()[1]->accessibleName());
    pressKeys({Qt::Key_Tab});
    EXPECT_TRUE(cards()[2]->isAncestorOf(QApplication::focusWidget())) << "the Tab key goes on with the next day";
}

TEST_F(ItineraryListTest, OutOfANoteTheNextClickDoesWhatItSays) {
    ItineraryDays days = fortnight();
    for (auto &each : days) {
        ItineraryItem noted = *each;
        noted.notes = QString("Room %1").arg(noted.day);
        each = shared(noted);
    }
    openList(days);
    const auto click = [this](const QWidget *control) { // as by hand: the page is laid out while the button is down
        const QPoint place = control->mapTo(&window, control->rect().center());
        QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, place);
        runPending();
        QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {}, place);
        runPending();
    };
    for (const auto &each : days) {
        click(findShown<QAbstractButton>(window, *each->notes));
        ASSERT_TRUE(field("Note") && field("Note")->hasFocus()) << each->day;
        QTest::keyClicks(QApplication::focusWidget(), "!");
    }
    click(findShown<Button>(window, "Add Note"));
    EXPECT_TRUE(field("Note") && field("Note")->hasFocus()) << "it is that of the same day";
    click(findShown<QAbstractButton>(window, "Room 2!"));
    click(findShown<Button>(window, "Not Contacted"));
    EXPECT_TRUE(tour().savedVenues.last()->contacted);
    EXPECT_TRUE(runUntil([this] { return !field("Note"); }));
    for (const auto &each : itineraryOf(tour())) EXPECT_EQ(each->notes, QString("Room %1!").arg(each->day));
}

TEST_F(ItineraryListTest, BlanksAloneAreNoNote) {
    openList(fortnight());
    findShown<Button>(window, "Add Note")->click();
    QTest::keyClicks(field("Note"), "  ");
    QTest::keyClick(field("Note"), Qt::Key_Return);
    runPending();
    EXPECT_FALSE(findShown<QAbstractButton>(window, "  ")) << "the Tab key would stop at nothing";
}

TEST_F(ItineraryListTest, EscapePutsBackTheNoteThatWasThere) {
    openList(fortnight());
    QTest::mouseClick(findShown<QAbstractButton>(window, "Keys at the bar"), Qt::LeftButton);
    type("Note", "Keys with Sam");
    clock->advance(std::chrono::seconds(1));
    ASSERT_TRUE(runUntil([this] { return itineraryOf(tour())[1]->notes == "Keys with Sam"; }));
    QTest::keyClicks(field("Note"), " or Ann");
    QTest::keyClick(field("Note"), Qt::Key_Escape);
    runPending();
    EXPECT_FALSE(field("Note"));
    EXPECT_EQ(itineraryOf(tour())[1]->notes, "Keys at the bar");
    EXPECT_TRUE(says("Keys at the bar"));
}

TEST_F(ItineraryListTest, DaysChangePlacesByKeyboard) {
    openList(fortnight());
    handleOf(3)->setFocus();
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down}) press(key);
    screenshot("itinerary-list-moving", window, {{1000, 900}});
    press(Qt::Key_Escape);
    press(Qt::Key_Return);
    EXPECT_EQ(showsOf(tour()), "3 The Night Owl 4 Harbour Hall with a rather long name");
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Tab}) press(key);
    EXPECT_NE(QApplication::focusWidget(), handleOf(3));
    press(Qt::Key_Return); // meant for what has the focus now
    handleOf(3)->setFocus();
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down, Qt::Key_Space}) press(key);
    EXPECT_EQ(showsOf(tour()), "4 Harbour Hall with a rather long name 5 The Night Owl");
    ASSERT_TRUE(runUntil([this] { return button("Undo"); }));
    button("Undo")->click();
    EXPECT_EQ(showsOf(tour()), "3 The Night Owl 4 Harbour Hall with a rather long name");
}

TEST_F(ItineraryListTest, ADayThatIsAnotherOneByNowIsNotDropped) {
    openList(fortnight());
    handleOf(3)->setFocus();
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down}) press(key);
    change([](const Tour &tour) { return withDayNote(tour, 3, "Keys at the bar"); });
    runPending();
    press(Qt::Key_Return);
    EXPECT_EQ(showsOf(tour()), "4 Harbour Hall with a rather long name 5 The Night Owl");

    handleOf(5)->setFocus();
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Up}) press(key);
    change([](const Tour &tour) { return withDaysExchanged(tour, 5, 2); });
    runPending();
    press(Qt::Key_Return);
    EXPECT_EQ(showsOf(tour()), "2 The Night Owl 4 Harbour Hall with a rather long name");
}

TEST_F(ItineraryListTest, AMenuAndAQuestionStayWithTheirDayWhereATourBeginsEarlier) {
    openList({show(2, "Hall", "Leeds, UK"), show(3, "Barn", "York, UK")});
    const auto beginEarlier = [this] {
        change([](Tour tour) {
            tour.startDate = tour.startDate->addDays(-1);
            return withPlanFittedToDates(std::move(tour));
        });
        runPending();
    };
    press("Options of this show"); // of the last one
    beginEarlier();
    auto *menu = window.findChild<QMenu *>();
    ASSERT_TRUE(menu);
    menu->actions().first()->trigger();
    menu->close();
    EXPECT_EQ(opened, QStringList("Barn"));

    change([](const Tour &tour) {
        return withVenueChange(withAllShowsConfirmed(tour, true), venueNamed(tour, "Barn").key(), [](Venue &venue) {
            ShowSchedule schedule = *venue.confirmedSchedule;
            schedule.guestList = {shared(GuestEntry{.name = "Ada"})};
            venue.confirmedSchedule = shared(std::move(schedule));
        });
    });
    const auto dropped = updateItineraryItemActivity(scope, &window, tourId, 4, dayOff);
    beginEarlier();
    press("Delete");
    EXPECT_FALSE(resultOf(dropped));
    EXPECT_EQ(showsOf(tour()), "2 Hall! 3 Barn!");
    const auto reopened = toggleShowConfirmed(scope, &window, tourId, 5);
    beginEarlier();
    press("Delete");
    resultOf(reopened);
    EXPECT_EQ(showsOf(tour()), "2 Hall! 3 Barn");
}

TEST_F(ItineraryListTest, OnlyTheLastExchangeOfDaysCanBeTakenBack) {
    openList(fortnight());
    const auto messages = [this] {
        int count = 0;
        for (const Button *each : window.findChildren<Button *>()) count += each->isVisible() && each->text() == "Undo";
        return count;
    };
    resultOf(reorderItineraryItem(scope, &window, tourId, 3, 5));
    resultOf(reorderItineraryItem(scope, &window, tourId, 5, 2));
    EXPECT_EQ(messages(), 1);
    press("Undo");
    EXPECT_EQ(showsOf(tour()), "4 Harbour Hall with a rather long name 5 The Night Owl");

    resultOf(reorderItineraryItem(scope, &window, tourId, 5, 2));
    change([](const Tour &tour) { return withShowConfirmed(tour, 2, true); });
    const auto exchange = reorderItineraryItem(scope, &window, tourId, 2, 3);
    press("Yes, Proceed");
    resultOf(exchange);
    EXPECT_EQ(messages(), 0) << "the one before would move what stands there now";
}

TEST_F(ItineraryListTest, DaysThatWereStoredUnderOneNumberChangePlacesToo) {
    ItineraryDays days = fortnight();
    for (auto &each : days) {
        ItineraryItem unnumbered = *each;
        unnumbered.day = 0;
        each = shared(unnumbered);
    }
    openList(days);
    resultOf(reorderItineraryItem(scope, &window, tourId, 2, 4));
    EXPECT_EQ(showsOf(tour()), "4 Harbour Hall with a rather long name 5 The Night Owl");
}

TEST_F(ItineraryListTest, ADaysHandleIsDraggedAndAConfirmedShowAskedAbout) {
    openList(fortnight(), [](Tour &tour) { tour = withShowConfirmed(tour, 3, true); });
    QWidget *handle = handleOf(3);
    const QPoint centre = handle->rect().center();
    QTest::mousePress(handle, Qt::LeftButton, {}, centre);
    const auto moveTo = [&](const QWidget *target) {
        const QPoint at = target->mapToGlobal(target->rect().center());
        QMouseEvent move(QEvent::MouseMove, handle->mapFromGlobal(at), at, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(handle, &move);
    };
    moveTo(cards()[2]);
    moveTo(cards()[3]);
    screenshot("itinerary-list-dragging", window, {{1000, 900}});
    QTest::mouseRelease(handle, Qt::LeftButton, {}, centre);
    runPending();
    EXPECT_TRUE(says("change the date of one or more confirmed shows"));
    press("Yes, Proceed");
    EXPECT_TRUE(runUntil([this] { return showsOf(tour()).endsWith("5 The Night Owl!"); })) << showsOf(tour());
    EXPECT_EQ(datesOf(tour(), "The Night Owl"), "show 5, free 3");
}

TEST_F(ItineraryListTest, BelowTheLastCardADayChangesPlacesWithIt) {
    openList({show(2, "Hall", "Leeds, UK"), day(3, dayOff), day(4, dayOff)});
    QWidget *handle = handleOf(2);
    QTest::mousePress(handle, Qt::LeftButton, {}, handle->rect().center());
    const QPoint below = cards().last()->mapToGlobal(QPoint(200, cards().last()->height() + 90));
    for (int step = 0; step < 2; ++step) {
        QMouseEvent move(QEvent::MouseMove, handle->mapFromGlobal(below), below, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(handle, &move);
    }
    QTest::mouseRelease(handle, Qt::LeftButton);
    EXPECT_TRUE(runUntil([this] { return showsOf(tour()) == "4 Hall"; })) << showsOf(tour());
}

TEST_F(ItineraryListTest, RowsAreBuiltAsTheyComeIntoSight) {
    ItineraryDays year;
    for (int number = 1; number <= 365; ++number)
        year << shared(ItineraryItem{.day = number, .date = march(1).addDays(number - 1), .activity = dayOff});
    openList(year);
    EXPECT_LT(cards().size(), 20);
    view->verticalScrollBar()->setValue(view->verticalScrollBar()->maximum());
    runPending();
    EXPECT_LT(cards().size(), 40);
    EXPECT_EQ(cards().last()->day(), 365);

    // Going up, what is in sight stays where it is, however high the rows above turn out to be.
    view->verticalScrollBar()->setValue(view->verticalScrollBar()->maximum() / 2);
    runPending();
    for (int step = 0; step < 20; ++step) {
        DayCard *seen = nullptr;
        for (DayCard *card : cards())
            if (!seen && card->mapTo(view, QPoint()).y() > 0) seen = card;
        ASSERT_TRUE(seen);
        const int before = seen->mapTo(view, QPoint()).y();
        view->verticalScrollBar()->setValue(view->verticalScrollBar()->value() - 40);
        runPending();
        EXPECT_EQ(seen->mapTo(view, QPoint()).y(), before + 40);
    }
}

} // namespace
