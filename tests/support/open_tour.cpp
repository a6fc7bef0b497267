#include "support/open_tour.h"

TourFixture::TourFixture() {
    signIn(local_service::secondOwnerEmail);
    ownerId = userId();
    tourId = resultOf(repository()->createTour(ownerId, {{"name", "North"}, {"color", ""}}))->id;
    watch(tourProvider(tourId));
    EXPECT_TRUE(runUntil([this] { return scope.read(tourProvider(tourId)).hasValue(); }));
}

void TourFixture::change(const std::function<void(Tour &tour)> &edit) {
    EXPECT_TRUE(resultOf(notifier().change([edit](Tour tour) {
        edit(tour);
        return tour;
    })));
}

void TourFixture::refuseWrites(bool on) {
    const QString folder = repository()->getToursDirectory(ownerId) + "/" + tourId;
    if (on) {
        ASSERT_TRUE(QDir().rename(folder, folder + ".away"));
        ASSERT_TRUE(QFile(folder).open(QIODevice::WriteOnly)); // a file in its place
    } else {
        ASSERT_TRUE(QFile::remove(folder) && QDir().rename(folder + ".away", folder));
    }
}
