// The plan of a tour of 365 days with a picture of its map, as a file: how long it takes, what memory, and how long the
// window stands still meanwhile. Then a page of it on the screen.
#include "core/services/pdf_service.h"
#include "generated_tour.h"
#include "measure.h"
#include "standstill.h"
#include "support/fake_platform.h"

#include <QtWidgets>

namespace {

QByteArray mapPicture() { // as detailed as a map of streets, on a high-density screen
    QImage map(2400, 1200, QImage::Format_RGB32);
    map.fill(0xFFF2EFE9);
    QPainter painter(&map);
    painter.setRenderHint(QPainter::Antialiasing);
    QRandomGenerator random(1);
    for (int i = 0; i < 4000; ++i) {
        painter.setPen(QPen(QColor::fromHsl(random.bounded(360), 60, 190), 1 + random.bounded(6)));
        const QPoint from(random.bounded(2400), random.bounded(1200));
        painter.drawLine(from, from + QPoint(random.bounded(300) - 150, random.bounded(300) - 150));
        painter.drawText(from, "Market Lane");
    }
    painter.end();
    QBuffer file;
    map.save(&file, "PNG");
    return file.data();
}

// The most that the program has taken since the last call, in megabytes.
double peakMemory() {
    const auto value = [](const char *name) {
        QFile file("/proc/self/status");
        if (!file.open(QIODevice::ReadOnly)) return 0.0;
        const QByteArray status = file.readAll();
        return status.mid(status.indexOf(name)).split('\n').first().simplified().split(' ').value(1).toDouble() / 1024;
    };
    const double peak = value("VmHWM:");
    if (QFile reset("/proc/self/clear_refs"); reset.open(QIODevice::WriteOnly)) reset.write("5");
    return peak;
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Scope scope;
    const FakePlatform machine(scope);
    const auto service = std::make_shared<PdfService>(
        DateFormat(), PdfService::Needs{scope.read(clockProvider), machine.fileDialogs, nullptr, machine.printing, {}});
    const auto tour = shared(yearOfShows(2000));
    const QByteArray map = mapPicture();
    machine.fileDialogs->chosen = {machine.folders.documents + "/plan.pdf"};

    for (int i = 0; i < 3; ++i) {
        peakMemory();
        const double before = peakMemory();
        QElapsedTimer time;
        time.start();
        const Standstill standstill;
        finished(service->generateAndSaveTourPlan(tour, tour->tourPlans.first(), map));
        qInfo("a year's plan, saved             %5lld ms (of 1000)   %4.0f MB (of 100)   stood still for %4.1f ms (of "
              "16)",
              time.elapsed(), peakMemory() - before, standstill.milliseconds());
    }
    qInfo("its file has %lld kB", QFileInfo(machine.fileDialogs->chosen.first()).size() / 1024);

    const TypesetDocument document = finished(service->buildTourPlanDocument(tour, tour->tourPlans.first(), map));
    QImage screen(1640, 1160, QImage::Format_ARGB32_Premultiplied);
    measureSteps("a page on the screen", 40, 16, [&](int i) {
        QPainter painter(&screen);
        painter.scale(screen.width() / document.pageSize.width(), screen.width() / document.pageSize.width());
        document.paint(painter, i % document.pages.size());
    });
}
