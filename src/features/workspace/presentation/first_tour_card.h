#pragma once
#include "core/widgets/card.h"

#include <functional>

// Welcomes a user who has no tour yet, and leads to the first one.
class FirstTourCard : public Card {
public:
    explicit FirstTourCard(std::function<void()> createTour, QWidget *parent = nullptr);
};
