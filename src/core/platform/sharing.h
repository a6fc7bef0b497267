#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

struct Share {
    QString text;
    QString subject;
    QStringList files;      // paths
    QString recipient = {}; // an e-mail address
    bool operator==(const Share &) const = default;
};

class Sharing {
public:
    virtual ~Sharing() = default;
    // Hands it to the program with which the user sends such things on; fails with PlatformError when there is none.
    virtual Task<> share(Share what) = 0;
};

std::shared_ptr<Sharing> systemSharing(Ref &ref);
inline constexpr Service<Sharing> sharingProvider{&systemSharing};
