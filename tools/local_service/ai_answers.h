#pragma once
#include "core/values/json.h"

namespace local_service {

// What a language model could answer to the application's prompts: it follows what the prompt asks for, and talks around
// its texts as models do. A prompt that it doesn't know gets an apology.
QString aiAnswer(const QString &prompt);

// A day-by-day plan by the rules that the prompt names.
QString itineraryAnswer(const QString &prompt);

// Whom a band should write to, by the sentence beside each of a venue's addresses.
QString bandContactAnswer(const QString &prompt);

QString valueAfter(const QString &prompt, const QString &label); // the rest of the line; empty when there is none
QString fenced(const Json &json);                                // between ```json and ```

} // namespace local_service
