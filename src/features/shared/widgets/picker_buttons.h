#pragma once
#include <functional>

class QLayout;

// "CANCEL" and "OK" below what a dialog lets the user pick. Enter accepts, too, where it has no other meaning.
QLayout *pickerButtons(std::function<void()> cancel, std::function<void()> accept, bool enterAccepts = false);
