#pragma once
// The file that goes along with the booking inquiries of a tour: its path, or nothing. It lasts until the program or the
// session ends.
#include "features/auth/providers/auth_state_notifier.h"

class PromoPackNotifier : public Notifier<QString> {
public:
    PromoPackNotifier(Ref &ref, const QString &) : Notifier(ref, {}) { ref.watch(signedInUserIdProvider); }
    void choose(const QString &path) { setState(path); }
};

inline constexpr NotifierFamily<PromoPackNotifier> promoPackProvider; // by tour id
