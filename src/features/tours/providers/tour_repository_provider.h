#pragma once
#include "core/state/scope.h"
#include "features/tours/data/tour_repository.h"

std::shared_ptr<TourRepository> makeTourRepository(Ref &ref);
inline constexpr Service<TourRepository> tourRepositoryProvider{&makeTourRepository};
