// Reading the records of a large tour beside parsing its JSON, and writing them beside writing that JSON.
#include "generated_tour.h"

#include <QElapsedTimer>

#include <cstdio>

namespace {

double milliseconds(const std::function<void()> &work) { // the median of many runs
    std::vector<double> times;
    for (int i = 0; i < 25; ++i) {
        QElapsedTimer timer;
        timer.start();
        work();
        times.push_back(double(timer.nsecsElapsed()) / 1e6);
    }
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

} // namespace

int main() {
    const QByteArray text = Json(generatedTour(2000).toMap()).toUtf8();
    const Json json = Json::parse(text).value();
    const Tour tour = Tour::fromMap(json);
    std::printf("a tour of 2,000 venues, %.1f MB\n", double(text.size()) / 1e6);
    std::printf("parse its JSON      %6.1f ms\n", milliseconds([&] { Json::parse(text); }));
    std::printf("read its records    %6.1f ms\n", milliseconds([&] { Tour::fromMap(json); }));
    std::printf("write its records   %6.1f ms\n", milliseconds([&] { tour.toMap(); }));
    std::printf("write its JSON      %6.1f ms\n", milliseconds([&] { json.toUtf8(); }));
}
