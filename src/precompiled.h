#pragma once
// What nearly every file includes, parsed once.
#include <QtCore>
#include <QtGui>
#include <QtNetwork>
#include <QtWidgets>

#include <algorithm>
#include <concepts>
#include <coroutine>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>
