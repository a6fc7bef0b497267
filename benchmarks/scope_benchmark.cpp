// What a change costs when a thousand values are computed from it, beside computing them by hand.
#include "core/state/scope.h"

#include <QCoreApplication>
#include <QElapsedTimer>

#include <cstdio>

namespace {

constexpr int many = 1000;

inline constexpr StateProvider<int> sourceProvider;
inline constexpr DerivedFamily<int> directProvider{
    [](Ref &ref, const QString &key) { return ref.watch(sourceProvider) + key.toInt(); }};
extern const DerivedFamily<int> chainProvider;
int link(Ref &ref, const QString &key) {
    const int place = key.toInt();
    return place == 0 ? ref.watch(sourceProvider) : ref.watch(chainProvider(QString::number(place - 1))) + 1;
}
const DerivedFamily<int> chainProvider{&link};

int byHand(int source) {
    int sum = 0;
    for (int i = 0; i < many; ++i) sum += source + QString::number(i).toInt();
    return sum;
}

template<class F> void measure(const char *what, F work) {
    constexpr int rounds = 200;
    QElapsedTimer timer;
    timer.start();
    for (int i = 1; i <= rounds; ++i) work(i);
    std::printf("%-50s %8.1f µs\n", what, double(timer.nsecsElapsed()) / 1000 / rounds);
}

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    int sum = 0;
    measure("1,000 values by hand", [&](int i) { sum += byHand(i); });
    {
        Scope scope;
        QObject here;
        measure("1,000 reads", [&](int) {
            for (int i = 0; i < many; ++i) sum += scope.read(sourceProvider);
        });
        for (int i = 0; i < many; ++i)
            scope.listen(directProvider(QString::number(i)), &here, [&](int, int is) { sum += is; });
        measure("a change with 1,000 values listened to", [&](int i) { scope.write(sourceProvider, i); });
    }
    {
        Scope scope;
        QObject here;
        for (int i = 0; i < many; ++i)
            scope.watch(directProvider(QString::number(i)), &here, [&](int is) { sum += is; });
        measure("ten changes with 1,000 values watched", [&](int i) {
            for (int j = 0; j < 10; ++j) scope.write(sourceProvider, i * 10 + j);
            QCoreApplication::processEvents();
        });
    }
    {
        Scope scope;
        QObject here;
        scope.listen(chainProvider(QString::number(many - 1)), &here, [&](int, int is) { sum += is; });
        measure("a change through a chain of 1,000 values", [&](int i) { scope.write(sourceProvider, i); });
    }
    return sum == 0;
}
