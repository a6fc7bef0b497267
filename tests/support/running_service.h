#pragma once
#include "local_service/local_service.h"

// For members that need its address as soon as they are made.
struct RunningService : local_service::LocalService {
    RunningService() { start(); }
};
