#pragma once
// Whom journalists can ask about a tour: stored with it, and part of each press release that is written.
#include "core/state/scope.h"

#include <QWidget>

class PressContactFields : public QWidget {
public:
    PressContactFields(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};
