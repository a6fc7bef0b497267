#pragma once
#include "core/widgets/floating_button.h"

class Scope;

// Opens the notes of the open tour. It lies over all pages but the settings.
class NotesButton : public FloatingButton {
public:
    NotesButton(Scope &scope, QWidget *pages);
};
