#pragma once
#include "core/state/scope.h"
#include "features/venues/domain/research_artists.h"

ResearchedArtists researchedArtistsOf(Ref &ref, const QString &tourId);
inline constexpr DerivedFamily<ResearchedArtists> researchedArtistsProvider{&researchedArtistsOf, whileWatched};
