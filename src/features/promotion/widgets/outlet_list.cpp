#include "features/promotion/widgets/outlet_list.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/group_header.h"

namespace {

constexpr int usualGroupHeading = 40, usualTypeHeading = 28, usualClosableHeading = 30;

class TypeHeader : public QWidget { // opens and closes what stands below it
public:
    explicit TypeHeader(std::function<void()> toggle)
        : title(new TextLabel({}, {.weight = 600, .maxLines = 1})),
          count(new Pill),
          chevron(new IconLabel(AppIcon::chevronDown, {.color = &AppTheme::hint, .size = 20})) {
        auto *content = new QWidget;
        auto *row = rowIn(content, Space::s);
        row->setContentsMargins(Space::s, Space::xs, Space::s, Space::xs);
        row->addWidget(chevron);
        row->addWidget(title, 1);
        row->addWidget(count);
        area = new AppTapArea(content, {.borderRadius = Radius::medium});
        connect(area, &AppTapArea::clicked, this, toggle);
        columnIn(this)->addWidget(area);
    }
    void show(const OutletsOfType &outlets, bool isOpen) {
        title->setText(pluralOf(outlets.type));
        count->setText(QString::number(outlets.outlets.size()));
        chevron->setIcon(isOpen ? AppIcon::chevronUp : AppIcon::chevronDown);
        area->setAccessibleName(title->text());
        area->setAccessibleDescription(isOpen ? "expanded" : "collapsed");
    }

private:
    TextLabel *const title;
    Pill *const count;
    IconLabel *const chevron;
    AppTapArea *area;
};

} // namespace

OutletList::OutletList(OutletListSpec given)
    : LazyRows([this](int place) { return makeRow(place); }, [this](int place) { return usualHeight(place); },
               given.spacing),
      spec(std::move(given)) {
    letGo([](const QWidget &row) { return std::ranges::none_of(row.findChildren<Button *>(), &Button::isBusy); });
}

void OutletList::setGroups(QList<OutletGroup> now) {
    groups = std::move(now);
    showRows();
}

void OutletList::showRows() {
    shown.clear();
    for (qsizetype group = 0; group < groups.size(); ++group) {
        shown.append({.group = group});
        for (qsizetype type = 0; type < groups[group].types.size(); ++type) {
            const Row heading{.group = group, .type = type};
            shown << heading;
            if (spec.closesTypes && !openTypes.contains(nameOf(heading))) continue;
            for (const auto &outlet : groups[group].types[type].outlets)
                shown.append({.group = group, .type = type, .outlet = outlet});
        }
    }
    QList<qint64> keys;
    QSet<qint64> known;
    shown.removeIf([&](const Row &row) { // the same outlet twice
        const QString name = nameOf(row);
        const qint64 number = numbers.value(name, numbers.size());
        numbers.insert(name, number);
        if (known.contains(number)) return true;
        known << number;
        keys << number;
        return false;
    });
    setKeys(keys);
    for (int place = 0; place < shown.size(); ++place)
        if (QWidget *built = row(place)) refresh(built, place);
}

QString OutletList::nameOf(const Row &row) const {
    QStringList parts{groups[row.group].source};
    if (row.type >= 0) parts << groups[row.group].types[row.type].type;
    if (row.outlet) parts << row.outlet->name;
    return parts.join('\n');
}

QWidget *OutletList::makeRow(int place) {
    const Row row = shown[place];
    if (row.outlet) return spec.makeRow(row.outlet);
    QWidget *heading = nullptr;
    if (row.type < 0)
        heading = new GroupHeader;
    else if (!spec.closesTypes)
        heading = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .weight = 700});
    else
        heading = new TypeHeader([this, name = nameOf(row)] {
            if (!openTypes.remove(name)) openTypes << name;
            showRows();
        });
    refresh(heading, place);
    return heading;
}

void OutletList::refresh(QWidget *heading, int place) {
    const Row &row = shown[place];
    if (row.outlet) return;
    const OutletGroup &group = groups[row.group];
    if (row.type < 0)
        static_cast<GroupHeader *>(heading)->show(group.isVenue ? AppIcon::venue : AppIcon::place, titleOf(group),
                                                  countOf(group));
    else if (!spec.closesTypes)
        static_cast<TextLabel *>(heading)->setText(group.types[row.type].type);
    else
        static_cast<TypeHeader *>(heading)->show(group.types[row.type], openTypes.contains(nameOf(row)));
}

int OutletList::usualHeight(int place) const {
    const Row &row = shown[place];
    if (row.outlet) return scaled(spec.usualHeight);
    if (row.type < 0) return scaled(usualGroupHeading);
    return scaled(spec.closesTypes ? usualClosableHeading : usualTypeHeading);
}
