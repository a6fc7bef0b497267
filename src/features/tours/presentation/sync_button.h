#pragma once
#include "core/widgets/button.h"

class Scope;

// Brings this machine and the web service in step: one tour, or everything. It turns while that goes on, whoever
// asked for it.
class SyncButton : public IconButton {
public:
    explicit SyncButton(Scope &scope, const QString &tourId = {}, QWidget *parent = nullptr);
};
