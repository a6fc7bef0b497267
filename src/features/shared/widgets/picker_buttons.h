#pragma once
#include <functional>

class QLayout;

// "CANCEL" and "OK" below what a dialog lets the user pick. Enter accepts, too, unless it picks something.
QLayout *pickerButtons(std::function<void()> cancel, std::function<void()> accept);
