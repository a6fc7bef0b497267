#pragma once
// Keeps the machine awake for as long as somebody holds a lease:
//     const auto awake = scope.read(awakeLeasesProvider)->hold("Setting up a tour");
#include "core/platform/wake_lock.h"

class AwakeLeases {
public:
    explicit AwakeLeases(std::shared_ptr<WakeLock> lock) : lock(std::move(lock)) {}

    using Lease = std::shared_ptr<const void>;
    [[nodiscard]] Lease hold(const QString &reason); // a machine that refuses is none the less worked on

private:
    const std::shared_ptr<WakeLock> lock;
    std::weak_ptr<const void> held; // by all holders together
};

std::shared_ptr<AwakeLeases> makeAwakeLeases(Ref &ref);
inline constexpr Service<AwakeLeases> awakeLeasesProvider{&makeAwakeLeases};
