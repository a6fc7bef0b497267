#pragma once
// What the user has to be told of their tours. Whoever has shown it takes it out.
#include "core/state/scope.h"

struct Tour;

inline constexpr StateProvider<QStringList> tourNoticesProvider;

void addTourNotice(Scope &scope, const QString &notice);
void tellOfNews(Scope &scope, const Tour &before, const Tour &now); // that needs a decision of who works on the tour
