#pragma once
// Reads any HTML as the lines and formats that the template editor knows.
#include "features/shared/domain/delta.h"

Delta readHtml(const QString &html); // at least one line
