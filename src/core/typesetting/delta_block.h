#pragma once
#include "core/typesetting/text_block.h"

// Formatted lines as the body of a document. An empty line is the gap between two paragraphs.
Block setDelta(const Delta &delta, double width);
