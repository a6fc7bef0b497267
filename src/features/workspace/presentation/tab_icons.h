#pragma once
#include "core/theme/icons.h"
#include "features/tours/domain/tour_rights.h"

constexpr AppIcon iconOf(TourTab tab) {
    switch (tab) {
    case TourTab::Plan:
        return AppIcon::route;
    case TourTab::Promote:
        return AppIcon::press;
    case TourTab::Contracts:
        return AppIcon::contract;
    case TourTab::Invoices:
        return AppIcon::invoice;
    }
    Q_UNREACHABLE();
}
