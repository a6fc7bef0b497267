#include "features/papers/widgets/papers_page.h"

#include "core/widgets/text_label.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/papers/tab_page_fixture.h"
#include "features/papers/widgets/paper_status_chip.h"
#include "features/papers/widgets/recipient_field.h"

namespace {

PapersShown shownInvoices(const Tour &tour) {
    PapersShown shown{.metrics = {{"Total invoiced", "$170", "3 total invoices", AppIcon::document},
                                  {"Collected", "$100", "Collected", AppIcon::checkCircle}},
                      .hasMailable = true};
    for (const auto &invoice : tour.invoices)
        shown.papers << PaperEntry{.key = keyOf(*invoice),
                                   .title = invoice->invoiceNumber,
                                   .client = invoice->toName,
                                   .clientType = invoice->clientType.value_or(QString()),
                                   .filters = {invoice->issuedStatus},
                                   .amount = invoice->totalAmount};
    return shown;
}

class PapersPageTest : public TabPageFixture<PapersPage> {
protected:
    void openPage(DocumentKind kind, const QList<Invoice> &invoices) {
        open({show(3, "Hall", "Leeds, UK")}, [&invoices](Tour &tour) {
            for (const Invoice &invoice : invoices) tour.invoices << shared(invoice);
        });
        const auto make = [](const char *text) { return [text] { return new TextLabel(text); }; };
        showPage(
            PapersPageSpec{.kind = kind,
                           .views = {{"Invoices", AppIcon::document}, {"Template", AppIcon::mail, make("Dear all")}},
                           .filters = {{"paid", "Paid"}, {"issued", "Awaiting payment"}},
                           .texts = {.searchHint = "Search invoices…",
                                     .noMatch = "No matching invoices found",
                                     .none = "No invoices created yet",
                                     .invitation = "Create your first invoice.",
                                     .first = "Create First Invoice",
                                     .newPaper = "Create Invoice",
                                     .mailAll = "Email All Invoices"},
                           .read = &shownInvoices,
                           .makeCard = [this](const PaperKey &key) { return makeCard(key); },
                           .makeCreator = make("The creator")});
    }
    QWidget *makeCard(const PaperKey &key) {
        auto *chip = new PaperStatusChip;
        scope.watch(tourProvider(tourId), chip, [key, chip](const AsyncValue<Shared<Tour>> &tour) {
            if (const auto invoice = paperIn((*tour.data)->invoices, key))
                chip->setStatus(statusOf(*invoice), key.kind);
        });
        QObject::connect(chip, &Button::clicked, chip,
                         [this, key] { (void)askForPaperStatus(scope, &window, tourId, key, key.id); });
        return chip;
    }
};

const QList<Invoice> invoices{
    {.invoiceNumber = "INV-1", .toName = "Hall", .totalAmount = 100, .issuedStatus = "paid", .clientType = "venue"},
    {.invoiceNumber = "INV-2", .toName = "Club", .totalAmount = 50, .issuedStatus = "issued"},
    {.invoiceNumber = "INV-3", .toName = "Hall", .totalAmount = 20.5, .clientType = "venue"}};

TEST_F(PapersPageTest, ListsPapersByClientAndChangesTheirStatus) {
    openPage(DocumentKind::invoice, invoices);
    EXPECT_TRUE(says("Club (1)"));
    EXPECT_TRUE(says("$120.50"));
    screenshot("papers_page", window, {{1000, 700}, {400, 800}});

    type("Search invoices…", "inv-2");
    EXPECT_FALSE(says("Hall (2)"));
    press("Status: Issued");
    press("Mark as Paid");
    EXPECT_TRUE(runUntil([this] { return button("Status: Paid"); }));
    EXPECT_TRUE(tour().invoices[1]->paid);
    EXPECT_FALSE(tour().invoices[2]->paid);
    type("Search invoices…", "inv-7");
    EXPECT_TRUE(says("No matching invoices found"));
    EXPECT_FALSE(button("Create First Invoice"));
    screenshot("papers_page_no_match", window, {{1000, 700}});
}

TEST_F(PapersPageTest, TheCreatorTakesThePlaceOfTheList) {
    openPage(DocumentKind::invoice, invoices);
    press("Create Invoice");
    EXPECT_TRUE(says("The creator"));
    EXPECT_FALSE(says("Total invoiced") || says("Club (1)") || button("Create Invoice"));
    choose("Template");
    EXPECT_TRUE(says("Dear all"));
    EXPECT_FALSE(says("The creator") || button("Email All Invoices"));
    choose("Invoices");
    EXPECT_TRUE(says("The creator")) << "it stays as it was left";
    page->closeCreator();
    runPending();
    EXPECT_TRUE(says("Club (1)"));
    choose("Template");
    scope.write(selectedTabIndexProvider, 1);
    runPending();
    EXPECT_TRUE(says("Club (1)"));
}

TEST_F(PapersPageTest, BeforeTheFirstOneItSaysWhatToDo) {
    openPage(DocumentKind::contract, {});
    EXPECT_FALSE(field("Search invoices…"));
    screenshot("papers_page_empty", window, {{1000, 700}, {400, 800}});
    press("Create First Invoice");
    EXPECT_TRUE(says("The creator"));
    choose("Template");
    choose("Invoices");
    EXPECT_FALSE(says("The creator")) << "contracts close it";
}

TEST_F(PapersPageTest, ARecipientThatTheTourLostStaysUntilTheUserTakesItAway) {
    open({show(3, "Hall", "Leeds, UK"), show(4, "Club", "York, UK")});
    QStringList chosen;
    auto *field = put(new RecipientField(scope, tourId,
                                         {.label = "Recipients",
                                          .onChanged = [&chosen](const QStringList &keys) { chosen = keys; },
                                          .hint = "Select one or more Clients",
                                          .countNoun = "Recipients"}));
    field->click();
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Return}) QTest::keyClick(field, key);
    screenshot("recipient_field", window, {{600, 500}});
    ASSERT_EQ(chosen, QStringList("venue-Hall-Leeds, UK"));
    field->close();
    change([](Tour tour) {
        tour.savedVenues.clear();
        return tour;
    });
    runPending();
    EXPECT_EQ(field->selected(), chosen);
}

TEST_F(PapersPageTest, ARecipientThatTheTourDoesNotOfferIsNamed) {
    open({show(3, "Hall", "Leeds")}, [](Tour &tour) {
        Venue again = *tour.savedVenues.first(), unplanned{.venueName = "Club", .location = "York", .venueId = "7"};
        again.venueId = "imported_2"; // for another night; it has an invoice of its own
        tour.savedVenues << shared(again) << shared(unplanned);
    });
    auto *field = put(new RecipientField(scope, tourId, {.label = "Recipients", .countNoun = "Recipients"}));
    for (const auto &[key, name] :
         {std::pair("venue-id-imported_2", "Venue: Hall (Leeds)"), {"venue-id-7", "Venue: Club (York)"}}) {
        field->setSelected({key});
        EXPECT_EQ(field->accessibleDescription(), name);
    }
}

} // namespace
