#include "features/tours/providers/tour_list_notifier.h"

#include "core/services/notification_service.h"
#include "features/settings/application/role_reset_notifier.h"
#include "features/settings/domain/email_templates.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/split_contracts.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/providers/tour_list_fixture.h"
#include "features/tours/providers/tour_notices.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"

using namespace local_service;

namespace {

class TourListTest : public TourListFixture {};

} // namespace

TEST_F(TourListTest, ATourOfSomebodyElseHidesNoOwnOneOfItsName) {
    signInAndSync(guestEmail);
    const JsonObject shared = service.state.tour(scope.read(signedInUserProvider)->assignedTours.first())->document;
    service.state.addTour(service.state.accountNamed(guestEmail)->id,
                          {{"id", "tour_1"}, {"name", shared[u"name"]}, {"artistId", shared[u"artistId"]}});
    resultOf(list().syncAllData());
    ASSERT_EQ(tours().size(), 1);
    EXPECT_EQ(tours().first()->id, "tour_1");
}

TEST_F(TourListTest, TheOpenTourIsTheLatestOne) {
    signInAndSync(ownerEmail);
    const QString id = tours().first()->id;
    scope.write(activeTourIdProvider, id);
    ASSERT_TRUE(runUntil([this] { return !scope.read(selectedTourProvider)->isSummary; }));
    EXPECT_TRUE(resultOf(list().editTour(id, {{"name", "Renamed"}})));
    EXPECT_EQ(scope.read(selectedTourProvider)->name, "Renamed");
}

TEST_F(TourListTest, ACreatedTourIsListedAndAFailureIsTold) {
    signInAndSync(ownerEmail);
    const auto count = tours().size();
    const auto created = resultOf(list().createTour({{"name", "New"}, {"artist", "Aurora"}}));
    ASSERT_TRUE(created);
    EXPECT_EQ(tours().size(), count + 1);
    const QString file = scope.read(tourRepositoryProvider)->getToursDirectory(scope.read(signedInUserIdProvider)) +
                         "/" + created.tour->id + "/tour.json.tmp";
    QDir().mkpath(file); // nothing can be written any more
    const auto refused = resultOf(list().editTour(created.tour->id, {{"name", "Other"}}));
    EXPECT_FALSE(refused);
    EXPECT_TRUE(refused.problem.startsWith("Your changes could not be saved")) << refused.problem.toStdString();
}

TEST_F(TourListTest, DeletingClosesTheTour) {
    signInAndSync(ownerEmail);
    const QString id = tours().first()->id;
    scope.write(activeTourIdProvider, id);
    const Reminder ferry{.text = "Book the ferry", .dateTime = clock->now().addDays(1)};
    resultOf(scope.read(tourRepositoryProvider)->change(scope.read(signedInUserIdProvider), id, [ferry](Tour tour) {
        return tour.reminders << shared(ferry), tour;
    }));
    resultOf(scope.read(notificationServiceProvider)->scheduleReminderNotification(ferry, id));
    EXPECT_TRUE(resultOf(list().deleteTour(id)));
    EXPECT_TRUE(machine.notifications->scheduled.empty()) << "nobody is reminded of a tour that is gone";
    EXPECT_EQ(scope.read(activeTourIdProvider), "");
    for (const auto &tour : tours()) EXPECT_NE(tour->id, id);
}

TEST_F(TourListTest, AnInvoiceFromElsewhereWithANumberThatIsInUseIsTold) {
    signInAndSync(ownerEmail);
    const QString id = tours().first()->id, user = scope.read(signedInUserIdProvider);
    const auto add = [&](const char *number, const char *client) {
        const Invoice invoice{.invoiceNumber = number, .toName = client};
        resultOf(scope.read(tourRepositoryProvider)->change(user, id, [invoice](Tour tour) {
            return tour.invoices << shared(invoice), tour;
        }));
    };
    scope.write(tourNoticesProvider, {});
    add("X-7", "Hall");
    add("X-8", "Hall");
    EXPECT_EQ(scope.read(tourNoticesProvider), QStringList());
    add("X-7", "Club");
    add("X-9", "Club");
    ASSERT_EQ(scope.read(tourNoticesProvider).size(), 1) << "once";
    EXPECT_TRUE(scope.read(tourNoticesProvider).first().contains("X-7 for Hall and Club."));
}

TEST_F(TourListTest, AGuestIsToldOfNoInvoicesThatHeMayNotSeeWhereverHeWorks) {
    const auto owner = service.state.accountNamed(ownerEmail)->id, guest = service.state.accountNamed(guestEmail)->id;
    GuestAccess &access = *service.state.access(owner, guest);
    const QString id = access.tours.first();
    access.rights = {{"allow_plan", true}};
    access.tourRights = {};
    signInAndSync(guestEmail);
    resultOf(list().loadTourDetails(id));
    scope.write(tourNoticesProvider, {});
    ASSERT_FALSE(scope.read(viewingGuestToursProvider));
    resultOf(scope.read(tourRepositoryProvider)->change(QString::number(guest), id, [](Tour tour) {
        for (const char *client : {"Hall", "Club"})
            tour.invoices << shared(Invoice{.invoiceNumber = "INV-7", .toName = client});
        return tour;
    }));
    EXPECT_EQ(scope.read(tourNoticesProvider), QStringList());
}

TEST_F(TourListTest, WhatTwoPeopleBilledOneClientIsTold) {
    signInAndSync(ownerEmail);
    const QString id = tours().first()->id, user = scope.read(signedInUserIdProvider);
    const auto bill = [&](const char *number, const char *client) {
        const InvoiceItem fee{.description = "Performance Fee Mar 3", .quantity = 1, .unitPrice = 100};
        const Invoice invoice{.invoiceNumber = number, .toName = client, .items = {shared(fee)}};
        resultOf(scope.read(tourRepositoryProvider)->change(user, id, [invoice](Tour tour) {
            return tour.invoices << shared(invoice), tour;
        }));
    };
    scope.write(tourNoticesProvider, {});
    bill("X-7", "Hall");
    bill("X-8", "Club");
    EXPECT_EQ(scope.read(tourNoticesProvider), QStringList());
    bill("X-6", "Hall");
    bill("X-9", "Barn");
    ASSERT_EQ(scope.read(tourNoticesProvider).size(), 1) << "once";
    EXPECT_TRUE(scope.read(tourNoticesProvider).first().contains("billed twice: to Hall in X-6 and X-7."));
}

TEST_F(TourListTest, WhoSignedAndWhoWroteAreToldOfTheSecondContract) {
    signInAndSync(ownerEmail);
    const QString id = tours().first()->id, user = scope.read(signedInUserIdProvider);
    const auto put = [&](const QList<SavedDocument> &contracts) {
        resultOf(scope.read(tourRepositoryProvider)->change(user, id, [contracts](Tour tour) {
            tour.documents.clear();
            for (const auto &each : contracts) tour.documents << shared(each);
            return tour;
        }));
        return scope.read(tourNoticesProvider);
    };
    const SavedDocument written{.id = 7, .documentName = "Deal", .content = "Fee: 6", .clientName = "Hall"};
    SavedDocument agreed = written, second = written;
    agreed.content = "Fee: 5";
    agreed.isSigned = true;
    second.id = idOfSecondContract(7, "Fee: 5");
    for (const SavedDocument &before : {agreed, written}) {
        put({before});
        scope.write(tourNoticesProvider, {});
        EXPECT_EQ(put({before, SavedDocument{.id = 8, .documentName = "Rider"}}), QStringList());
        ASSERT_EQ(put({agreed, second}).size(), 1);
        EXPECT_TRUE(scope.read(tourNoticesProvider).first().contains("the text of \"Deal\" for Hall while"));
        second.content += ".";
        EXPECT_EQ(put({agreed, second}).size(), 1) << "once";
    }
}

TEST_F(TourListTest, AnotherUserSeesNothingOfTheOneBefore) {
    signInAndSync(ownerEmail);
    scope.write(tourSearchQueryProvider, "winter");
    scope.write(selectedCountryFilterProvider, {"Norway"});
    resultOf(scope.notifier(authStateProvider).logout());
    EXPECT_TRUE(tours().isEmpty());
    signInAndSync(secondOwnerEmail);
    EXPECT_EQ(scope.read(tourSearchQueryProvider), "") << "it would hide his tours";
    EXPECT_EQ(scope.read(selectedCountryFilterProvider), QStringList());
    for (const auto &tour : tours()) EXPECT_EQ(tour->ownerId, scope.read(signedInUserIdProvider));
}

TEST_F(TourListTest, WhatIsStillBeingRemovedForTheUserBeforeStaysListed) {
    signInAndSync(guestEmail);
    const QString guest = scope.read(signedInUserIdProvider);
    const QString shared = scope.read(signedInUserProvider)->assignedTours.first();
    resultOf(scope.notifier(authStateProvider).logout());
    signInAndSync(ownerEmail);
    const auto isListed = [&] {
        const auto now = tours();
        return std::any_of(now.begin(), now.end(), [&](const auto &tour) { return tour->id == shared; });
    };
    ASSERT_TRUE(isListed());
    EXPECT_TRUE(resultOf(scope.read(tourRepositoryProvider)->deleteTour(guest, shared)));
    EXPECT_TRUE(isListed());
}

TEST_F(TourListTest, ANewRoleRewritesTheTemplatesOfOwnToursOnly) {
    signInAndSync(ownerEmail);
    auto &reset = scope.notifier(roleResetProvider);
    resultOf(reset.freezeTemplates(true));
    resultOf(reset.resetTemplates(false));
    const auto state = scope.read(roleResetProvider);
    EXPECT_TRUE(state.success) << state.error.toStdString();
    EXPECT_EQ(state.updatedCount, int(tours().size()));
    for (const auto &tour : tours())
        for (const auto &note : tour->notes)
            if (note->title == "Venue Email Template")
                EXPECT_EQ(note->content, emailTemplate(EmailKind::Booking, false));
    resultOf(reset.freezeTemplates(true));
    EXPECT_EQ(scope.read(roleResetProvider).updatedCount, 0);

    resultOf(scope.notifier(authStateProvider).logout());
    signInAndSync(guestEmail);
    resultOf(reset.resetTemplates(true));
    EXPECT_EQ(scope.read(roleResetProvider).updatedCount, 0)
        << "the main account's tours are not the guest's to rewrite";
}

TEST_F(TourListTest, TemplatesThatAreJustBeingWrittenAreNotReplaced) {
    signInAndSync(secondOwnerEmail);
    const QString id = resultOf(list().createTour({{"name", "New"}})).tour->id;
    const TourNote mine{.title = "Venue Email Template"};
    const auto written =
        scope.read(tourRepositoryProvider)->change(scope.read(signedInUserIdProvider), id, [mine](const Tour &tour) {
            return withNoteContent(tour, mine, "My own");
        });
    resultOf(scope.notifier(roleResetProvider).freezeTemplates(true));
    resultOf(written);
    for (const auto &tour : tours())
        for (const auto &note : tour->notes)
            if (tour->id == id && note->title == "Venue Email Template") EXPECT_EQ(note->content, "My own");
}
