#pragma once

void loadFonts(); // registers the embedded fonts, once; whoever makes a font of theirs calls it first
