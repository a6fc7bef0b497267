#pragma once

// Work with large tours needs many times the memory that stays in use, and the C library keeps it for each thread. Its own
// limits would make that work half as slow again. Takes some milliseconds: for a worker.
void returnUnusedMemory();
