#include "features/settings/presentation/section_icons.h"

const QList<SectionIcon> &sectionIcons() {
    static const QList<SectionIcon> icons{{"users", AppIcon::group},       {"truck", AppIcon::truck},
                                          {"music", AppIcon::musicList},   {"mic", AppIcon::artist},
                                          {"speaker", AppIcon::equipment}, {"hardHat", AppIcon::crew},
                                          {"fileText", AppIcon::document}, {"clipboardList", AppIcon::tasks},
                                          {"mapPin", AppIcon::place},      {"clock", AppIcon::clock},
                                          {"calendar", AppIcon::calendar}, {"zap", AppIcon::power},
                                          {"wifi", AppIcon::wifi},         {"parkingCircle", AppIcon::parking},
                                          {"utensils", AppIcon::food},     {"coffee", AppIcon::drink},
                                          {"beer", AppIcon::beer},         {"hotel", AppIcon::hotel},
                                          {"bus", AppIcon::bus},           {"plane", AppIcon::flight},
                                          {"star", AppIcon::star},         {"info", AppIcon::info}};
    return icons;
}

AppIcon sectionIcon(const std::optional<QString> &name) {
    const QString known = name == "pints" ? "beer" : name.value_or(QString());
    const auto found = std::ranges::find(sectionIcons(), known, &SectionIcon::name);
    return found == sectionIcons().end() ? AppIcon::listView : found->icon;
}
