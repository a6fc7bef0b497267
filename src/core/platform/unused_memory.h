#pragma once
// Work with large tours uses a hundred times the memory that stays in use. Unless it is told to, the C library keeps it.

void keepLittleUnusedMemory(); // before any thread begins
void returnUnusedMemory();     // takes some milliseconds: for a worker
