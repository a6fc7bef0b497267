#pragma once
// A service behind proxies reports failures with a status of success, too: {"success": false}, or a page that is meant
// for a browser. Gives what went wrong; empty for an answer.
#include "core/http/http_client.h"

QString hiddenFailureIn(const HttpAnswer &answer);

// While its site is being updated it knows none of its addresses: such a 404 says nothing of what was asked for.
bool isAway(const HttpAnswer &answer);
