#include "features/venues/domain/invoice_addresses.h"

#include "features/invoices/domain/invoice_draft.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> venue(const QString &id, const QString &name, const QString &address) {
    return shared(Venue{.venueName = name, .location = "Leeds", .venueId = id, .contactEmail = LowerCaseText(address)});
}

Shared<Invoice> invoice(const Shared<Venue> &client, const QString &address, const QString &status = "not_issued") {
    return shared(Invoice{.invoiceNumber = "INV-1",
                          .toName = client->venueName,
                          .toAddress = client->location,
                          .toEmail = address,
                          .issuedStatus = status,
                          .clientId = client->key(),
                          .clientType = "venue"});
}

Tour changedTo(Tour tour, qsizetype place, const QString &address) {
    const Tour before = tour;
    tour.savedVenues[place] = venue(tour.savedVenues[place]->venueId, tour.savedVenues[place]->venueName, address);
    return withInvoicesReaddressed(std::move(tour), before);
}

TEST(InvoiceAddresses, WhatNobodyHasGotYetFollowsItsVenue) {
    const auto hall = venue("1", "Hall", "jo@city.test"), twin = venue("2", "Hall", "jo@city.test"),
               club = venue("3", "Club", "jo@city.test"), barn = venue("4", "Barn", "N/A");
    Invoice manual = *invoice(hall, "jo@city.test");
    manual.clientId.reset();
    manual.clientType.reset();
    const struct {
        const char *what;
        Shared<Invoice> invoice;
        qsizetype changed; // the place of the venue
        QString to, address;
    } cases[] = {
        {"a new contact", invoice(hall, "jo@city.test"), 0, "ann@hall.test", "ann@hall.test"},
        {"written otherwise", invoice(hall, "Jo@City.test "), 0, "ann@hall.test", "ann@hall.test"},
        {"typed", invoice(hall, "accounts@hall.test"), 0, "ann@hall.test", "accounts@hall.test"},
        {"emptied by hand", invoice(hall, ""), 0, "ann@hall.test", ""},
        {"typed for nobody in the tour", shared(manual), 0, "ann@hall.test", "jo@city.test"},
        {"issued", invoice(hall, "jo@city.test", "issued"), 0, "ann@hall.test", "jo@city.test"},
        {"paid", invoice(hall, "jo@city.test", "paid"), 0, "ann@hall.test", "jo@city.test"},
        {"another venue's contact", invoice(club, "jo@city.test"), 0, "ann@hall.test", "jo@city.test"},
        {"saved twice", invoice(hall, "jo@city.test"), 1, "ann@hall.test", "ann@hall.test"},
        {"nobody is there now", invoice(hall, "jo@city.test"), 0, "", ""},
        {"found at last", invoice(barn, ""), 3, "barn@barn.test", "barn@barn.test"},
    };
    for (const auto &each : cases) {
        const Tour tour{.savedVenues = {hall, twin, club, barn}, .invoices = {each.invoice}};
        EXPECT_EQ(changedTo(tour, each.changed, each.to).invoices.first()->toEmail, each.address) << each.what;
    }
}

TEST(InvoiceAddresses, OneThatIsOpenInTheEditorFollows) {
    const auto hall = venue("1", "Hall", "jo@city.test");
    const Tour tour{.savedVenues = {hall}, .invoices = {invoice(hall, "jo@city.test")}};
    const auto savedWith = [&tour](const std::function<void(Invoice &)> &edit) {
        InvoiceDraft draft = editedInvoice(*tour.invoices.first(), tour);
        edit(draft.details);
        const Tour latest = changedTo(tour, 0, "ann@hall.test");
        return withInvoices(latest, draft, DateTime::now()).tour.invoices.first()->toEmail;
    };
    EXPECT_EQ(savedWith([](Invoice &details) { details.notes = "Thank you"; }), "ann@hall.test");
    EXPECT_EQ(savedWith([](Invoice &details) { details.toEmail = "accounts@hall.test"; }), "accounts@hall.test");
}

} // namespace
