#pragma once
// Tours that their owner deleted while this user had changes that were never sent. Whoever has told him takes them out.
#include "core/state/scope.h"
#include "features/tours/domain/written_words.h"

inline constexpr StateProvider<QList<DeletedTour>> deletedToursProvider;
