#pragma once
#include "local_service/state.h"

namespace local_service {

// What a venue writes back, and when. Not every one answers.
std::optional<Mail> answerTo(const Mail &inquiry);

} // namespace local_service
