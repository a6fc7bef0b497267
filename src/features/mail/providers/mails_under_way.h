#pragma once
// How many sendings are going on. The program asks before it closes on one: nobody would know whether the last e-mail
// went out.
//     const auto underWay = scope.notifier(mailsUnderWayProvider).begin();
#include "core/state/scope.h"

class MailsUnderWay : public Notifier<int> {
public:
    explicit MailsUnderWay(Ref &ref) : Notifier(ref, 0) {}
    [[nodiscard]] auto begin() { // it ends with what this gives
        return during([](int &count, bool isOn) { count += isOn ? 1 : -1; });
    }
};

inline constexpr NotifierProvider<MailsUnderWay> mailsUnderWayProvider;
