#pragma once
#include "features/navigation/providers/page_table.h"

PageTable pageTable(); // for pageTableProvider
