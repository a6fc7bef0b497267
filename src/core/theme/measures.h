#pragma once
// The distances, corners and widths that every screen is laid out with, in logical pixels.

namespace Space {
inline constexpr int xs = 4;
inline constexpr int s = 8;
inline constexpr int m = 12;
inline constexpr int l = 16;    // between cards
inline constexpr int page = 20; // from the side of a page to all that stands on it
inline constexpr int xl = 24;
inline constexpr int xxl = 32;
} // namespace Space

namespace Radius {
inline constexpr int small = 4;
inline constexpr int medium = 8;
inline constexpr int control = 10; // buttons, fields, sections
inline constexpr int large = 12;
inline constexpr int card = 16; // cards and dialogs
} // namespace Radius

namespace ButtonHeight {
inline constexpr int inText = 24; // an icon within a line, a chip or a field
inline constexpr int row = 32;    // in rows and cards
inline constexpr int bar = 40;    // in bars, and at the end of a dialog
inline constexpr int main = 48;   // what a page is for
} // namespace ButtonHeight

inline constexpr int wideWindow = 768; // from this width on a window shows its full form
