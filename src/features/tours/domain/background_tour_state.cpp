#include "features/tours/domain/background_tour_state.h"

bool isGenerated(const Tour &tour, const BackgroundTourState &state) {
    return state.generatingTourId == tour.id || state.tourName == tour.name;
}

Generation generationOf(const Tour &tour, const BackgroundTourState &state) {
    if (!isGenerated(tour, state)) return Generation::None;
    if (state.isGenerating) return Generation::Running;
    if (!state.isFinished || state.isCancelled || state.steps.isEmpty()) return Generation::None;
    return state.hasError ? Generation::Failed : Generation::Ready;
}
