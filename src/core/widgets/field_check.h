#pragma once
// What is wrong with a text is told when the user has left its field, and no longer when he mends it.
//     checkWhenLeft(name, [](const QString &text) { return text.isEmpty() ? "Required" : QString(); });
#include <functional>

class QString;
class TextField;

void checkWhenLeft(TextField *field, std::function<QString(const QString &text)> problemWith);
