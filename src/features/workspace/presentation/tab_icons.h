#pragma once
#include "core/theme/icons.h"
#include "features/tours/domain/tour_rights.h"

constexpr AppIcon iconOf(TourTab tab) {
    constexpr AppIcon icons[] = {AppIcon::route, AppIcon::press, AppIcon::contract, AppIcon::invoice};
    return icons[size_t(tab)];
}
