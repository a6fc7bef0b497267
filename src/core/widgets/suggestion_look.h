#pragma once

class QListView;

// How the texts look that a field offers while the user types, wherever they come from. The focus stays in the field.
void lookLikeSuggestions(QListView *list);
