// The Invoices tab of a tour with 300 invoices: its first picture, scrolling through it, a search in it, and the fees of a
// year of shows.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/invoices/presentation/invoice_tab_page.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    TourPlan plan;
    for (int i = 0; i < 365; ++i) {
        const auto venue = shared(generatedVenue(i));
        tour.savedVenues << venue;
        plan.itinerary << shared(ItineraryItem{.day = i + 1,
                                               .date = DateTime(QDate(2026, 3, 1).addDays(i)),
                                               .activity = "Show Day",
                                               .venueName = venue->venueName,
                                               .locationName = venue->location,
                                               .agreedPrice = 100 + i});
    }
    tour.tourPlans = {shared(plan)};
    for (int i = 0; i < 300; ++i) {
        const auto &venue = tour.savedVenues[i % 100];
        const auto line = shared(InvoiceItem{.description = "Performance Fee", .quantity = 1, .unitPrice = 100 + i});
        tour.invoices << shared(Invoice{.invoiceNumber = QString("INV-%1").arg(100 + i),
                                        .toName = venue->venueName,
                                        .toEmail = "hall@venue.example",
                                        .items = {line, line},
                                        .totalAmount = 200. + 2 * i,
                                        .issuedStatus = i % 3 ? "issued" : "not_issued",
                                        .clientId = venue->key(),
                                        .clientType = "venue"});
    }
    TourWindow window(tour);

    InvoiceTabPage *page = nullptr;
    window.measure("first picture", 9, 100, [&](int) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        window.layout()->addWidget(page = new InvoiceTabPage(window.scope, tour.id));
    });
    window.measure("scrolling by a page", 40, 16, [&](int) { window.scrollByPage(); });
    auto *search = window.findChild<QLineEdit *>();
    window.measure("a key in its search", 30, 16, [&](int i) {
        QKeyEvent key(QEvent::KeyPress, i % 2 ? Qt::Key_Backspace : Qt::Key_7, {}, i % 2 ? "\b" : "7");
        QApplication::sendEvent(search, &key);
    });
    window.measure("the fees of 365 shows", 1, 100, [&](int) { page->showView(1); });
    window.measure("scrolling through them", 40, 16, [&](int) { window.scrollByPage(); });
    window.measure("the creator", 1, 100, [&](int) { page->openCreator(); });
}
