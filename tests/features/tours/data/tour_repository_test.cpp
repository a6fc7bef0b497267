#include "features/tours/data/tour_repository.h"

#include "core/platform/json_file.h"
#include "features/tours/data/tour_tree_swap.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/tour_edit.h"
#include "support/two_machines.h"

using namespace std::chrono_literals;

namespace {

using local_service::Fault;

class TourRepositoryTest : public TwoMachines {
protected:
    QString pendingFile(const Machine &machine) const {
        return QString::fromUtf8(JsonFile::read(machine.file("velquarin/pending_syncs.json")).content.toUtf8());
    }
};

} // namespace

// ---- this machine alone ----

TEST_F(TourRepositoryTest, ATourSurvivesARestart) {
    const QString id = newTour(studio);
    EXPECT_EQ(id, "tour_" + QString::number(clock->instant().milliseconds()));
    studio.change(id, withNote("Bus", "Leaves at 9"));
    studio.restart();
    const TourRef tour = studio.tour(id);
    ASSERT_TRUE(tour);
    EXPECT_EQ(titles(tour), QStringList("Bus"));
    EXPECT_EQ(tour->createdAt, clock->now());
    EXPECT_TRUE(QDir(studio.file("tours/" + studio.userId() + "/" + id + "/contracts")).exists());
}

TEST_F(TourRepositoryTest, OneDamagedTourLeavesTheOthersAlone) {
    const QString id = newTour(studio);
    const QString tree = studio.file("tours/" + studio.userId() + "/");
    writeFileAtomically(tree + "half/tour.json", R"({"id":"half","na)");
    writeFileAtomically(tree + "blank/tour.json", " \n");
    writeFileAtomically(tree + "odd/tour.json", R"(["x"])");
    writeFileAtomically(tree + "folder only/notes.txt", "mine");
    writeFileAtomically(tree + "a file", "mine");
    studio.restart();
    QStringList told;
    QObject::connect(studio.tours, &TourRepository::tourDamaged,
                     [&told](const QString &, const QString &message) { told << message; });
    const auto tours = resultOf(studio.tours->getTours(studio.userId()));
    ASSERT_EQ(tours.size(), 1);
    EXPECT_EQ(tours.first()->id, id);
    EXPECT_TRUE(runUntil([&told] { return told.size() == 3; })) << "the user sees that tours are missing";
    EXPECT_EQ(JsonFile::read(tree + "half/tour.json").state, JsonFile::Damaged);
}

TEST_F(TourRepositoryTest, AFileNeitherNamesItsTourNorLosesItsLists) {
    const QString folder = studio.file("tours/" + studio.userId() + "/tour_5/");
    writeFileAtomically(folder + "tour.json",
                        R"({"id":"another","name":"Old","invoices":[{"invoiceNumber":"1"}],"documents":[{"id":3}]})");
    writeFileAtomically(folder + "documents.json", R"([{"id":4},{"id":5}])");
    const TourRef tour = studio.tour("tour_5");
    ASSERT_TRUE(tour);
    EXPECT_EQ(tour->id, "tour_5");
    EXPECT_EQ(tour->documents.size(), 2);
    EXPECT_EQ(tour->invoices.size(), 1);
}

TEST_F(TourRepositoryTest, ChangesOfOneMomentAllCount) {
    const QString id = newTour(studio);
    QList<Task<TourRef>> changes;
    for (int i = 0; i < 20; ++i) changes << studio.tours->change(studio.userId(), id, withNote(QString::number(i), ""));
    for (const auto &change : changes) resultOf(change);
    EXPECT_EQ(studio.tour(id)->notes.size(), 20);
}

TEST_F(TourRepositoryTest, AFullDiskFailsTheChangeAndKeepsTheTour) {
    const QString id = newTour(studio);
    studio.upload(id);
    const QString file = studio.file("tours/" + studio.userId() + "/" + id + "/tour.json");
    ASSERT_TRUE(QDir().mkpath(file + ".tmp")); // nothing can be written there now
    EXPECT_THROW(studio.change(id, renamed("Southern Lights")), FileError);
    EXPECT_EQ(studio.tour(id)->name, "Northern Lights");
    QDir().rmdir(file + ".tmp");
    EXPECT_EQ(studio.change(id, renamed("Southern Lights"))->name, "Southern Lights");
}

TEST_F(TourRepositoryTest, ATourThatTheDiskRefusedIsNotWaitedForInTheEnd) {
    {
        const FullDisk disk(1); // takes the mark that it has to go up
        EXPECT_THROW(newTour(studio), FileError);
    }
    studio.restart();
    studio.synchronise();
    EXPECT_TRUE(studio.tours->isInStep(studio.userId()));
}

TEST_F(TourRepositoryTest, WhatTheDiskRefusesAtTheEndIsTriedAgainBeforeAnythingNewer) {
    const QString id = newTour(studio), other = newTour(studio, "Elsewhere");
    const QString file = studio.file("tours/" + studio.userId() + "/" + id + "/tour.json");
    ASSERT_TRUE(QDir().mkpath(file + ".tmp")); // nothing can be written there now
    EXPECT_THROW(studio.change(id, renamed("Nobody")), FileError) << "who asked for this learned of it";
    const auto changes = {studio.tours->change(studio.userId(), other, renamed("Far away")),
                          studio.tours->change(studio.userId(), id, renamed("Southern Lights")),
                          studio.tours->change(studio.userId(), id, withNote("Bus", "Leaves at 9"))};
    EXPECT_THROW(resultOf(studio.tours->written()), FileError);
    for (const auto &change : changes) EXPECT_TRUE(change.ready());
    EXPECT_THROW(resultOf(studio.tours->written()), FileError);
    QDir().rmdir(file + ".tmp");

    studio.change(id, withNote("Hotel", "Late check-in"));
    resultOf(studio.tours->written());
    studio.restart();
    EXPECT_EQ(studio.tour(other)->name, "Far away");
    EXPECT_EQ(studio.tour(id)->name, "Southern Lights");
    EXPECT_EQ(titles(studio.tour(id)), QStringList({"Bus", "Hotel"}));
}

TEST_F(TourRepositoryTest, TheEndWaitsForWhatHasHardlyBegun) {
    const auto creating = studio.tours->createTour(studio.userId(), {{"name", "Made last"}});
    resultOf(studio.tours->written());
    EXPECT_TRUE(creating.ready());

    const QString id = newTour(studio);
    const TourTreeSwap swap(studio.file("tours"), studio.userId());
    writeFileAtomically(swap.incoming() + "/" + id + "/tour.json", R"({"name":"Restored","invoices":[]})");
    const auto replacing = studio.tours->replaceTours(studio.userId(), {id}, swap);
    const auto changing = studio.tours->change(studio.userId(), id, withNote("Bus"));
    resultOf(studio.tours->written());
    ASSERT_TRUE(replacing.ready() && changing.ready());
    studio.restart();
    EXPECT_EQ(studio.tour(id)->name, "Restored");
    EXPECT_EQ(titles(studio.tour(id)), QStringList("Bus"));
}

TEST_F(TourRepositoryTest, AnEditFitsThePlanInUseToTheDates) {
    const QString id = newTour(studio);
    const auto day = [](int number) {
        return shared(ItineraryItem{.day = number, .date = DateTime(QDate(2026, 5, number)), .activity = "Show Day"});
    };
    const auto old = shared(TourPlan{.itinerary = {day(20)}}),
               inUse = shared(TourPlan{.itinerary = {day(3), day(4), day(7)}});
    studio.change(id, [&](Tour tour) { return tour.tourPlans = {old, inUse}, tour; });

    const auto edit = [&](const JsonObject &changes) {
        return studio.change(id, [changes](const Tour &tour) { return withEdit(tour, changes); });
    };
    EXPECT_EQ(edit({{"name", "Renamed"}})->tourPlans.last()->itinerary.size(), 3)
        << "a tour without dates keeps its days";
    const TourRef tour = edit({{"startDate", "2026-05-02"}, {"endDate", "2026-05-04"}});
    EXPECT_EQ(tour->tourPlans.first()->itinerary.size(), 1);
    QStringList days;
    for (const auto &item : tour->tourPlans.last()->itinerary)
        days << QStringLiteral("%1 %2 %3").arg(item->day).arg(item->date.date().day()).arg(item->activity);
    EXPECT_EQ(days, QStringList({"1 2 Day Off", "2 3 Show Day", "3 4 Show Day"}));
}

TEST_F(TourRepositoryTest, NoIdLeadsOutOfTheTree) {
    for (const char *id : {"../x", "..", "a/b", "a\\b", "c:", ""}) {
        EXPECT_FALSE(studio.tour(id)) << id;
        const Json::List answer{JsonObject{{"id", id}, {"name", "x"}}};
        resultOf(studio.tours->restoreFromSync(studio.userId(), answer, false, studio.tours->moment()));
    }
    EXPECT_TRUE(resultOf(studio.tours->getTours(studio.userId())).isEmpty());
    EXPECT_FALSE(QFileInfo::exists(studio.file("tours/x")));
}

// ---- with the web service ----

TEST_F(TourRepositoryTest, WhatIsMadeOfflineGoesUpLater) {
    service.stop();
    const QString id = newTour(studio);
    studio.change(id, renamed("Made on the bus"));
    studio.upload(id);
    EXPECT_EQ(pendingFile(studio), "[\"" + studio.userId() + "|" + id + "\"]");
    studio.restart();
    service.start();
    studio.synchronise();
    EXPECT_EQ(uploaded(id)->name, "Made on the bus");
    EXPECT_EQ(pendingFile(studio), "[]");
    EXPECT_TRUE(studio.tour(id)) << "the web service's list didn't name it yet";
}

TEST_F(TourRepositoryTest, AHeaderIsNeitherUploadedNorChangedWithoutTheRest) {
    const QString id = newTour(studio);
    studio.change(id, withNote("Bus", "Leaves at 9"));
    studio.upload(id);
    laptop.synchronise();
    ASSERT_TRUE(laptop.tour(id));
    EXPECT_TRUE(laptop.tour(id)->isSummary);
    service.fail("GET tours/{}", {.status = 500});
    EXPECT_THROW(laptop.change(id, renamed("Renamed")), TourNotLoaded);
    laptop.upload(id);
    EXPECT_EQ(uploaded(id)->notes.size(), 1);
    service.heal();
    EXPECT_EQ(titles(laptop.change(id, renamed("Renamed"))), QStringList("Bus"));
}

TEST_F(TourRepositoryTest, WhatIsLeftOfADamagedTourDoesNotMixWithTheWebServicesCopy) {
    const QString id = newTour(laptop);
    laptop.upload(id);
    const QString folder = studio.file("tours/" + studio.userId() + "/" + id);
    writeFileAtomically(folder + "/tour.json", R"({"id":"tour_)");
    writeFileAtomically(folder + "/invoices.json", R"([{"invoiceNumber":"Paid long ago"}])");
    studio.synchronise();
    studio.open(id);
    studio.restart();
    ASSERT_TRUE(studio.tour(id));
    EXPECT_TRUE(studio.tour(id)->invoices.isEmpty());
    EXPECT_EQ(QDir(folder).entryList({"*.damaged*"}).size(), 2);
}

TEST_F(TourRepositoryTest, TwoMachinesKeepEachOthersWork) {
    const QString id = newTour(studio);
    studio.upload(id);
    laptop.synchronise();
    laptop.open(id);
    studio.change(id, withNote("From the studio", ""));
    studio.upload(id);
    laptop.change(id, withNote("From the laptop", "")); // which still has the older state
    laptop.upload(id);
    EXPECT_EQ(titles(studio.open(id)).size(), 2);
    EXPECT_EQ(titles(laptop.open(id)).size(), 2);
}

TEST_F(TourRepositoryTest, WhoseDiskTakesNoNewsIsToldOnceAndGetsThemLater) {
    const QStringList ids{newTour(studio), newTour(studio)};
    for (const QString &id : ids) {
        studio.upload(id);
        laptop.open(id);
        laptop.change(id, withNote("From the laptop"));
        laptop.upload(id);
    }
    QObject user;
    QStringList told;
    QObject::connect(studio.tours, &TourRepository::newsRefused, &user,
                     [&told](const QString &, const QString &message) { told << message; });
    for (const QString &id : ids)
        for (int files = 0; files < 2; ++files) {
            const FullDisk disk(files);
            EXPECT_EQ(titles(studio.open(id)), QStringList());
            EXPECT_THROW(resultOf(studio.tours->refreshTour(studio.userId(), id)), FileError);
        }
    ASSERT_EQ(told.size(), 1);
    EXPECT_TRUE(told[0].startsWith("Not all of your tours are up to date on this computer")) << told[0];
    EXPECT_FALSE(studio.tours->isInStep(studio.userId()));
    studio.synchronise();
    for (const QString &id : ids) EXPECT_EQ(titles(studio.tour(id)), QStringList("From the laptop"));
    EXPECT_TRUE(studio.tours->isInStep(studio.userId()));
}

TEST_F(TourRepositoryTest, WhatWasRemovedAfterALostAnswerStaysRemoved) {
    const QString id = newTour(studio);
    studio.upload(id);
    service.fail("POST tours", {.delivery = Fault::Reset, .takesEffect = true});
    studio.change(id, withNote("Draft", ""));
    studio.upload(id);
    ASSERT_EQ(uploaded(id)->notes.size(), 1);
    service.heal();
    studio.change(id, [](Tour tour) { return tour.notes.clear(), tour; });
    studio.upload(id);
    EXPECT_TRUE(studio.tour(id)->notes.isEmpty());
    EXPECT_TRUE(uploaded(id)->notes.isEmpty());
}

TEST_F(TourRepositoryTest, ToursThatNobodyUsesLeaveTheMemoryAndNothingElse) {
    const auto venue = shared(Venue{.venueName = "Blue Room", .location = "Leeds"});
    QStringList ids;
    for (int number = 0; number < 12; ++number) {
        ids << newTour(studio, "Tour " + QString::number(number));
        studio.change(ids.last(), [venue](Tour tour) { return withDiscoveredVenues(std::move(tour), {venue}); });
        studio.upload(ids.last());
    }
    studio.restart();
    const auto listed = resultOf(studio.tours->getTours(studio.userId()));
    ASSERT_EQ(listed.size(), 12);
    EXPECT_TRUE(listed.first()->discoveredVenues.isEmpty());
    const std::weak_ptr<const Tour> first = studio.tour(ids.first());
    for (const QString &id : ids.sliced(1)) EXPECT_EQ(studio.tour(id)->discoveredVenues.size(), 1);
    EXPECT_TRUE(runUntil([&first] { return first.expired(); }));
    studio.change(ids.first(), withNote("Bus"));
    studio.upload(ids.first());
    EXPECT_EQ(titles(uploaded(ids.first())), QStringList("Bus"));
    EXPECT_EQ(uploaded(ids.first())->discoveredVenues.size(), 1);
}

TEST_F(TourRepositoryTest, AChangeDuringAnUploadIsNotUndoneByItsAnswer) {
    const QString id = newTour(studio);
    studio.upload(id);
    service.fail("POST tours", {.held = true, .times = 1});
    studio.change(id, renamed("First"));
    clock->advance(5s);
    ASSERT_TRUE(areHeld(1));
    studio.change(id, renamed("Second"));
    service.release();
    studio.upload(id);
    EXPECT_EQ(studio.tour(id)->name, "Second");
    EXPECT_EQ(uploaded(id)->name, "Second");
}

TEST_F(TourRepositoryTest, AListThatComesAsSomethingElseIsNotEmptied) {
    const QString id = newTour(studio);
    studio.change(id, [](Tour tour) {
        tour.startCity = "Leeds";
        tour.invoices << shared(Invoice{.invoiceNumber = "7"});
        tour.savedVenues << shared(Venue{.venueName = "Blue Room", .artists = {"The Owls"}});
        return tour;
    });
    studio.upload(id);
    JsonObject &stored = service.state.tour(id)->document;
    for (const Json &odd : {Json(), Json(false), Json(""), Json(JsonObject{{"a", 1}})}) {
        JsonObject venue = stored[u"savedVenues"].list()[0].map();
        venue.set("artists", odd);
        stored.set("savedVenues", Json::List{venue});
        stored.set("invoices", odd);
        stored.set("startCity", {});
        const TourRef tour = studio.open(id);
        EXPECT_EQ(tour->invoices.size(), 1) << qPrintable(odd.text());
        EXPECT_EQ(tour->savedVenues.value(0)->artists, QStringList("The Owls")) << qPrintable(odd.text());
        EXPECT_EQ(tour->startCity.value_or(QString()), "") << "a field that comes as null was emptied there";
        studio.change(id, renamed("Renamed " + odd.text()));
        studio.upload(id);
        EXPECT_EQ(stored[u"name"], Json("Renamed " + odd.text()));
        EXPECT_EQ(stored[u"invoices"].list().size(), 1) << qPrintable(odd.text());
    }
}

TEST_F(TourRepositoryTest, AListIsReadInEveryFormInWhichItComes) {
    const QString id = newTour(studio);
    studio.change(id, [](Tour tour) {
        for (const char *name : {"Blue Room", "Red Room"}) tour.savedVenues << shared(Venue{.venueName = name});
        return tour;
    });
    studio.upload(id);
    JsonObject &stored = service.state.tour(id)->document;
    const Json::List venues = stored[u"savedVenues"].list();
    const Json text = QString::fromUtf8(Json(venues).toUtf8()), textInText = QString::fromUtf8(text.toUtf8());
    for (const Json &form : {Json(JsonObject{{"0", venues[0]}, {"5", venues[1]}}), text, textInText}) {
        stored.set("savedVenues", form);
        EXPECT_EQ(laptop.open(id)->savedVenues.size(), 2) << qPrintable(form.text());
        laptop.change(id, renamed(form.text().left(30)));
        laptop.upload(id);
        EXPECT_EQ(stored[u"savedVenues"].list().size(), 2) << qPrintable(form.text());
    }
}

TEST_F(TourRepositoryTest, AnAnswerOlderThanAChangeIsNotTakenOver) {
    const QString id = newTour(studio);
    studio.upload(id);
    const auto requestedAt = studio.tours->moment();
    const JsonObject old = service.state.tour(id)->document;
    studio.change(id, renamed("Newer"));
    studio.upload(id);
    resultOf(studio.tours->restoreFromSync(studio.userId(), {old}, true, requestedAt));
    EXPECT_EQ(studio.tour(id)->name, "Newer");
    resultOf(studio.tours->restoreFromSync(studio.userId(), {}, true, requestedAt));
    EXPECT_TRUE(studio.tour(id)) << "uploaded after the list was requested";
}

TEST_F(TourRepositoryTest, ADeletionReachesTheOtherMachineAlsoWhenTheWebServiceWasGone) {
    const QString id = newTour(studio);
    studio.upload(id);
    laptop.synchronise();
    ASSERT_TRUE(laptop.tour(id));
    service.stop();
    EXPECT_TRUE(resultOf(studio.tours->deleteTour(studio.userId(), id)));
    studio.restart();
    service.start();
    studio.synchronise();
    EXPECT_FALSE(studio.tour(id));
    EXPECT_FALSE(service.state.tour(id));
    laptop.synchronise();
    EXPECT_FALSE(laptop.tour(id));
}

TEST_F(TourRepositoryTest, ADamagedLedgerIsSetAsideAndRemovesNothing) {
    const QString known = newTour(studio, "Uploaded");
    studio.upload(known);
    int damages = 0;
    for (const QByteArray damaged : {"[\"1|", ""}) {
        SCOPED_TRACE(damaged.toStdString());
        service.stop();
        const QString id = newTour(studio, "Never uploaded");
        const QString name = "Renamed offline " + QString::number(++damages);
        studio.change(known, renamed(name));
        writeFileAtomically(studio.file("velquarin/pending_syncs.json"), damaged);
        studio.restart();
        resultOf(studio.tours->restoreFromSync(studio.userId(), {}, true, studio.tours->moment()));
        EXPECT_TRUE(studio.tour(id));
        EXPECT_EQ(QDir(studio.file("velquarin")).entryList({"pending_syncs.json.damaged*"}).size(), damages);
        studio.restart();
        service.start();
        studio.synchronise();
        EXPECT_TRUE(studio.tour(id));
        EXPECT_TRUE(uploaded(id));
        EXPECT_EQ(uploaded(known)->name, name);
    }
}

TEST_F(TourRepositoryTest, ADamagedLedgerIsNotForgottenBeforeThereIsAnother) {
    service.stop();
    const QString id = newTour(studio, "Never uploaded");
    writeFileAtomically(studio.file("velquarin/pending_syncs.json"), "[\"1|");
    {
        const FullDisk disk(0);
        studio.restart();
        ASSERT_TRUE(studio.tour(id));
    }
    studio.restart();
    resultOf(studio.tours->restoreFromSync(studio.userId(), {}, true, studio.tours->moment()));
    EXPECT_TRUE(studio.tour(id));
}

TEST_F(TourRepositoryTest, AnotherUsersWaitingUploadStaysTheirs) {
    service.stop();
    const QString id = newTour(studio);
    const QString mara = studio.userId();
    service.start();
    studio.signIn(local_service::secondOwnerEmail);
    studio.synchronise();
    EXPECT_FALSE(service.state.tour(id));
    studio.signIn(local_service::ownerEmail);
    studio.synchronise();
    ASSERT_TRUE(service.state.tour(id));
    EXPECT_EQ(QString::number(service.state.tour(id)->owner), mara);
}

TEST_F(TourRepositoryTest, AnswersOfAVenueSurviveTheFirstUploadOfAnOlderTree) {
    const QString id = newTour(studio);
    const auto show = shared(ShowSchedule{.status = "pending_venue", .advanceToken = "t"});
    const auto venue = shared(Venue{.venueName = "Blue Room", .location = "Leeds", .confirmedSchedule = show});
    studio.change(id, withSaved(venue));
    studio.upload(id);
    QDir(studio.file("velquarin/common")).removeRecursively();
    ASSERT_TRUE(service.state.submitAdvance(id, "t", {{"doorsTime", "19:00"}}));
    studio.change(id, renamed("Renamed"));
    studio.upload(id);
    const auto answered = studio.tour(id)->savedVenues.first()->confirmedSchedule;
    EXPECT_EQ(answered->status, "venue_submitted");
    EXPECT_EQ((*answered->venueSubmission)[u"doorsTime"].toString(), "19:00");
}
