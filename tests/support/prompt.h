#pragma once
// Prompts are compared with whole texts from tests/core/services/prompts.
#include "core/values/json.h"

QString promptFile(const QString &name);
Json aiAnswerWith(const QString &text); // as the AI endpoint wraps it
