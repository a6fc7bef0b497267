// The Promote tab of a tour with 500 media outlets in its campaign: its first picture, the campaign, scrolling through it,
// and a search in it.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/promotion/presentation/promote_tab_page.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/press_release.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    for (int i = 0; i < 50; ++i) tour.savedVenues << shared(generatedVenue(i));
    for (int i = 0; i < 30; ++i)
        tour.savedPressReleases << shared(SavedPressRelease{
            .id = i, .title = "Press Release for Summer", .content = QString("News. ").repeated(500)});
    for (int i = 0; i < 500; ++i)
        tour.savedMedia << shared(MediaOutlet{.name = QString("Courier %1").arg(i),
                                              .type = i % 3 ? "Newspaper" : "Radio Station",
                                              .description = "Daily paper with a Friday arts section",
                                              .location = "Leeds",
                                              .searchSource = tour.savedVenues[i % 50]->venueName,
                                              .contactFirstName = "Helen",
                                              .email = QString("music@courier%1.example").arg(i)});
    TourWindow window(tour);
    const auto open = [&window, &tour](int) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        window.layout()->addWidget(new PromoteTabPage(window.scope, tour.id));
    };
    const auto showCampaign = [&window] {
        const auto buttons = window.findChildren<QAbstractButton *>();
        (*std::ranges::find(buttons, "Media outreach", &QAbstractButton::text))->click();
    };
    window.measure("first picture", 9, 100, open);
    window.measure("the campaign", 9, 100, [&](int) { showCampaign(); }, [&] { open(0); });
    showCampaign();
    window.measure("scrolling by a page", 40, 16, [&](int) { window.scrollByPage(); });
    const auto fields = window.findChildren<QLineEdit *>();
    auto *search = *std::ranges::find(fields, "Search media…", &QWidget::accessibleName);
    window.measure("a key in its search", 30, 16, [&](int i) {
        QKeyEvent key(QEvent::KeyPress, i % 2 ? Qt::Key_Backspace : Qt::Key_7, {}, i % 2 ? "\b" : "7");
        QApplication::sendEvent(search, &key);
    });
}
