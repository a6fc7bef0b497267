#include "features/tours/domain/noticed_part.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/saved_document.h"

#include <gtest/gtest.h>

namespace {

AppUser guestWith(const char *permissions) {
    AppUser guest;
    guest.assignedTours = {"tour"};
    guest.mainAccounts = {MainAccount{.id = "7", .permissions = Json::parse(permissions).value().map()},
                          MainAccount{.id = "8", .permissions = {{"allow_contracts", true}}}};
    return guest;
}

// In the account of its owner, in that of another one, and in the own.
TEST(NoticedPart, IsWhatTheUserSeesInWhateverAccountHeWorks) {
    const struct {
        const char *ofAccount;
        std::optional<QString> owner;
        const char *told;
    } cases[] = {
        {R"({"allow_plan": true, "allow_tour_itinerary": true})", "7", "days reminders"},
        {R"({"allow_plan": true, "allow_tour_itinerary": false})", "7", "reminders"},
        {R"({"allow_contracts": true})", "7", "contracts"},
        {R"({"allow_financials": true})", "7", "invoices"},
        {R"({"allow_tour_itinerary": true})", "9", "unknown"}, // its account hasn't come yet
        {R"({"allow_tour_itinerary": true})", {}, "unknown"},
    };
    const auto told = [](const AppUser &user, const Tour &tour, const std::optional<QString> &account) -> QString {
        AppSettings ofOther;
        ofOther.allowPlan = ofOther.allowTourItinerary = false;
        const ShownAccount shown{account.has_value(), account};
        const auto part = noticedPart(tour, user, shown, account == "7" ? std::nullopt : std::optional(ofOther));
        if (!part) return "unknown";
        QStringList parts;
        if (!part->tourPlans.isEmpty()) parts << "days";
        if (!part->reminders.isEmpty()) parts << "reminders";
        if (!part->documents.isEmpty()) parts << "contracts";
        if (!part->invoices.isEmpty()) parts << "invoices";
        return parts.join(' ');
    };
    Tour tour{.id = "tour"};
    tour.tourPlans << shared(TourPlan());
    tour.reminders << shared(Reminder());
    tour.documents << shared(SavedDocument());
    tour.invoices << shared(Invoice());
    for (const auto &[ofAccount, owner, expected] : cases) {
        tour.ownerId = owner;
        for (const std::optional<QString> &account : {std::optional<QString>("7"), std::optional<QString>("8"), {}})
            EXPECT_EQ(told(guestWith(ofAccount), tour, account), expected) << ofAccount << account.value_or("own");
    }

    tour.id = "another tour";
    AppUser guest = guestWith("{}");
    guest.id = "9";
    for (const auto &[owner, expected] :
         {std::pair("9", "days reminders contracts invoices"), {"", "days reminders contracts invoices"}, {"7", ""}}) {
        tour.ownerId = owner;
        EXPECT_EQ(told(guest, tour, {}), expected) << owner << ": what is no longer shared with him isn't his";
    }
}

} // namespace
