#pragma once

// Lays out all that waits for it, before it is painted. Qt itself paints between the rounds that a page takes, and the
// page flickers.
void settleLayouts();
