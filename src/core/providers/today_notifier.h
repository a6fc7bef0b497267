#pragma once
// The date of the clock on the wall, for all that shows what is today, past or ahead:
//     scope.watch(todayProvider, this, [this](QDate today) { calendar->setToday(today); });
#include "core/async/clock.h"

class TodayNotifier : public Notifier<QDate> {
public:
    explicit TodayNotifier(Ref &ref) : Notifier(ref, ref.read(clockProvider)->now().date()) {}
    void started() override { (void)follow(); }

private:
    Task<> follow();
};

inline constexpr NotifierProvider<TodayNotifier> todayProvider;
