#pragma once
#include <QString>

// Laying out more at once would hold up the window for minutes.
inline constexpr qsizetype longestPaste = 500'000;
inline const QString pasteRefused = "This text is too long to be pasted here.";
