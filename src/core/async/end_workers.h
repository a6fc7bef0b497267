#pragma once

// Before the application ends: workers draw texts, whose fonts go with it. The pool that all share writes files and is
// waited for. Others only read what strangers have made, which may have no end: false when one is still at it.
[[nodiscard]] bool endWorkers();
