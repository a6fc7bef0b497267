#pragma once
// Throws away what can be fetched or computed again, for all users of this machine, and nothing that anybody wrote.
#include "core/async/task.h"
#include "core/state/scope.h"

class CacheService : public QObject {
public:
    explicit CacheService(Scope &scope) : scope(scope) {}
    Task<> clearAllCache(); // never fails; signs out of the mailbox and forgets the e-mail program too

private:
    Task<> signOutOfMail();
    Task<> loadAfresh();
    Scope &scope;
};

std::shared_ptr<CacheService> makeCacheService(Ref &ref);
inline constexpr Service<CacheService> cacheServiceProvider{&makeCacheService};
