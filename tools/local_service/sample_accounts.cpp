#include "local_service/sample_accounts.h"

#include "core/values/date_time.h"

namespace local_service {

namespace {

void addTour(State &state, const Account &owner, const QString &id, const QString &name, const QString &artist,
             QDate start, int days) {
    const JsonObject document{{"id", id},
                              {"name", name},
                              {"artist", artist},
                              {"startDate", DateTime(start).toIso()},
                              {"endDate", DateTime(start.addDays(days - 1)).toIso()},
                              {"selectionMode", "range"},
                              {"color", "blue"},
                              {"savedVenues", Json::List()},
                              {"discovered_venues", Json::List()},
                              {"notes", Json::List()},
                              {"reminders", Json::List()},
                              {"invoices", Json::List()},
                              {"documents", Json::List()},
                              {"tourPlan", Json::List()},
                              {"isSummary", false},
                              {"ownerId", QString::number(owner.id)}};
    state.tours << StoredTour{id, owner.id, document};
}

} // namespace

void addSampleAccounts(State &state, QDate today) {
    const Account mara = state.addAccount({.id = 7,
                                           .email = ownerEmail,
                                           .displayName = "Mara Lindqvist",
                                           .password = samplePassword,
                                           .roles = {"subscriber"},
                                           .settings = {{"onboardingCompleted", true}}});
    const Account tomas = state.addAccount({.id = 8,
                                            .email = secondOwnerEmail,
                                            .displayName = "Tomás Herrera",
                                            .password = samplePassword,
                                            .roles = {"subscriber"},
                                            .settings = {{"onboardingCompleted", true}}});
    const Account jonas = state.addAccount({.id = 9,
                                            .email = guestEmail,
                                            .displayName = "Jonas Weber",
                                            .password = samplePassword,
                                            .roles = {"velquarin_guest"},
                                            .settings = {{"onboardingCompleted", true}}});
    addTour(state, mara, "tour_1757000000000", "Northern Lights", "Glass Harbour", today.addDays(-10), 24);
    addTour(state, mara, "tour_1757000000001", "Spring Clubs", "Juno Vale", today.addDays(90), 20);
    addTour(state, tomas, "tour_1757000000002", "Canciones del Sur", "Tomás Herrera", today.addDays(30), 14);
    state.guests << GuestAccess{
        .owner = mara.id,
        .guest = jonas.id,
        .tours = {"tour_1757000000000"},
        .rights = {{"allow_plan", true}, {"allow_tour_itinerary", true}, {"is_read_only", false}},
        .tourRights = {},
        .invitedAt = DateTime(today.addDays(-40)).toIso(),
        .acceptedAt = DateTime(today.addDays(-39)).toIso()};
}

} // namespace local_service
