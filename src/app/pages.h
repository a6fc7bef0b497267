#pragma once
#include "features/tours/providers/page_table.h"

PageTable pageTable(); // for pageTableProvider
