#include "features/settings/presentation/section_icons.h"

const QList<SectionIcon> &sectionIcons() {
    static const QList<SectionIcon> icons{
        {"users", AppIcon::group, "People"},
        {"truck", AppIcon::truck, "Truck"},
        {"music", AppIcon::show, "Music"},
        {"mic", AppIcon::artist, "Microphone"},
        {"speaker", AppIcon::equipment, "Loudspeaker"},
        {"hardHat", AppIcon::crew, "Crew"},
        {"fileText", AppIcon::document, "Document"},
        {"clipboardList", AppIcon::clipboard, "Checklist"},
        {"mapPin", AppIcon::place, "Place"},
        {"clock", AppIcon::clock, "Clock"},
        {"calendar", AppIcon::calendar, "Calendar"},
        {"zap", AppIcon::bolt, "Power"},
        {"wifi", AppIcon::wifi, "Wifi"},
        {"parkingCircle", AppIcon::parking, "Parking"},
        {"utensils", AppIcon::food, "Food"},
        {"coffee", AppIcon::coffee, "Coffee"},
        {"beer", AppIcon::beer, "Beer"},
        {"hotel", AppIcon::hotel, "Hotel"},
        {"bus", AppIcon::bus, "Bus"},
        {"plane", AppIcon::flight, "Plane"},
        {"star", AppIcon::star, "Star"},
        {"info", AppIcon::info, "Information"},
    };
    return icons;
}

AppIcon sectionIcon(const std::optional<QString> &name) {
    const QString known = name == "pints" ? "beer" : name.value_or(QString());
    const auto found = std::ranges::find(sectionIcons(), known, &SectionIcon::name);
    return found == sectionIcons().end() ? AppIcon::listView : found->icon;
}
