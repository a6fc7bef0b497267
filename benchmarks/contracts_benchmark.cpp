// The Contracts tab of a tour with 300 contracts: its first picture, scrolling through it, and a search in it.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/contracts/presentation/contracts_tab_page.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    for (int i = 0; i < 100; ++i) tour.savedVenues << shared(generatedVenue(i));
    for (int i = 0; i < 300; ++i) {
        const auto &venue = tour.savedVenues[i % 100];
        tour.documents << shared(SavedDocument{.id = i,
                                               .documentName = QString("Performance Agreement %1").arg(i),
                                               .content = QString("The fee is due on the night. ").repeated(200),
                                               .clientId = venue->key(),
                                               .clientName = venue->venueName,
                                               .clientType = "venue",
                                               .issuedStatus = i % 3 ? "issued" : "not_issued"});
    }
    TourWindow window(tour);

    window.measure("first picture", 9, 100, [&](int) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        window.layout()->addWidget(new ContractsTabPage(window.scope, tour.id));
    });
    window.measure("scrolling by a page", 40, 16, [&](int) { window.scrollByPage(); });
    auto *search = window.findChild<QLineEdit *>();
    window.measure("a key in its search", 30, 16, [&](int i) {
        QKeyEvent key(QEvent::KeyPress, i % 2 ? Qt::Key_Backspace : Qt::Key_7, {}, i % 2 ? "\b" : "7");
        QApplication::sendEvent(search, &key);
    });
}
