#include "features/tour_setup/presentation/region_selector.h"

#include "core/theme/measures.h"
#include "core/utils/formatters.h"
#include "core/utils/search_text.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tour_setup/domain/wizard_places.h"

#include <QBoxLayout>
#include <QKeyEvent>
#include <QListWidget>

namespace {

using Close = CustomAppDialog::Closer<QStringList>;

// A click anywhere on a row ticks it, and so does the space bar.
class CheckList : public QListWidget {
public:
    CheckList() {
        setFrameShape(NoFrame);
        viewport()->setAutoFillBackground(false);
        setSelectionMode(SingleSelection);
        setVerticalScrollMode(ScrollPerPixel);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        viewport()->setCursor(Qt::PointingHandCursor);
        connect(this, &QListWidget::itemClicked, this, &CheckList::toggle);
    }
    QSize sizeHint() const override { return {0, 380}; }
    QSize minimumSizeHint() const override { return {0, 120}; }

protected:
    void keyPressEvent(QKeyEvent *event) override {
        const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (isEnter) return event->ignore(); // for the dialog
        if (event->key() != Qt::Key_Space) return QListWidget::keyPressEvent(event);
        if (currentItem()) toggle(currentItem());
    }

private:
    void toggle(QListWidgetItem *item) {
        item->setCheckState(item->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    }
};

class RegionSelector : public QWidget {
public:
    RegionSelector(QString country, Close close);
    bool holdsInput() const { return !chosen.isEmpty(); }

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    QLayout *makeCounts();
    QLayout *makeButtons();
    void showRegions();
    void showCounts();
    void tick(const QListWidgetItem *item);
    void tickAll();
    bool areAllChosen() const;

    const QString country;
    const Close close;
    QStringList visible, chosen;
    TextField *const search;
    CustomDropdown<int> *const order;
    TextLabel *const selectedCount, *const matches;
    Button *const all;
    CheckList *const list;
};

RegionSelector::RegionSelector(QString chosenCountry, Close close)
    : country(std::move(chosenCountry)),
      close(std::move(close)),
      search(new TextField({.hint = "Search regions...", .icon = AppIcon::search})),
      order(new CustomDropdown<int>(
          {.label = "Sort Order",
           .value = Qt::AscendingOrder,
           .items = {{Qt::AscendingOrder, "Alphabetical (A-Z)"}, {Qt::DescendingOrder, "Alphabetical (Z-A)"}},
           .onChanged = [this](int) { showRegions(); },
           .contentPadding = {14, 11}})),
      selectedCount(new TextLabel({}, {.weight = 600, .maxLines = 1})),
      matches(new TextLabel({}, {.color = &AppTheme::hint, .maxLines = 1})),
      all(new Button("Select All", {.kind = ButtonKind::text})),
      list(new CheckList) {
    auto *page = new QVBoxLayout(this);
    page->setSpacing(Space::m);
    page->addWidget(
        new ResponsiveFormFields({search, order}, {.minFieldWidth = 200, .spacing = Space::m, .runSpacing = Space::m}));
    page->addLayout(makeCounts());
    page->addWidget(list, 1);
    page->addLayout(makeButtons());
    list->setAccessibleName("Regions");
    connect(search, &TextField::textChanged, this, &RegionSelector::showRegions);
    connect(all, &Button::clicked, this, &RegionSelector::tickAll);
    connect(list, &QListWidget::itemChanged, this, &RegionSelector::tick);
    showRegions();
}

QLayout *RegionSelector::makeCounts() {
    auto *row = new QHBoxLayout;
    row->addWidget(selectedCount);
    row->addWidget(all);
    row->addStretch(1);
    row->addWidget(matches);
    return row;
}

QLayout *RegionSelector::makeButtons() {
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    auto *add = new Button("Add Regions", {.kind = ButtonKind::filled});
    add->setDefault(true);
    connect(cancel, &Button::clicked, this, [this] { close(); });
    connect(add, &Button::clicked, this, [this] { close(chosen); });
    return dialogButtons({cancel, add});
}

void RegionSelector::showRegions() {
    visible = regionsNamed(regionsOf(country), search->text(), Qt::SortOrder(*order->value()));
    const QSignalBlocker quiet(list);
    list->clear();
    for (const QString &region : std::as_const(visible)) {
        auto *item = new QListWidgetItem(regionLabel(country, region), list);
        item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
        item->setCheckState(chosen.contains(region) ? Qt::Checked : Qt::Unchecked);
        item->setSizeHint({0, scaled(40)});
    }
    showCounts();
}

void RegionSelector::showCounts() {
    selectedCount->setText(QString::number(chosen.size()) + " selected");
    matches->setText(search->text().isEmpty() ? QString() : counted(visible.size(), "match", "matches"));
    all->setText(areAllChosen() ? "Deselect All" : "Select All");
}

bool RegionSelector::areAllChosen() const {
    return !visible.isEmpty() &&
           std::ranges::all_of(visible, [this](const QString &region) { return chosen.contains(region); });
}

void RegionSelector::tick(const QListWidgetItem *item) {
    const QString region = visible[list->row(item)];
    chosen.removeOne(region);
    if (item->checkState() == Qt::Checked) chosen << region;
    showCounts();
}

// Enter behind the name of a region ticks that one, and the next name may follow. Once it is ticked, Enter ends the
// choice as everywhere else.
void RegionSelector::keyPressEvent(QKeyEvent *event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const auto named = std::ranges::find(visible, searchText(search->text().trimmed()), &searchText);
    const QString region = visible.size() == 1 ? visible.first() : named == visible.end() ? QString() : *named;
    const bool isSearching = search->hasCursor() && !search->text().isEmpty();
    event->setAccepted(isEnter && isSearching && !areAllChosen() && !chosen.contains(region));
    if (!event->isAccepted() || region.isEmpty()) return;
    chosen << region;
    showRegions();
    search->selectAll();
}

void RegionSelector::tickAll() {
    const bool isAll = areAllChosen();
    for (const QString &region : std::as_const(visible)) {
        if (isAll)
            chosen.removeOne(region);
        else if (!chosen.contains(region))
            chosen << region;
    }
    showRegions();
}

} // namespace

Task<std::optional<QStringList>> selectRegions(QWidget *context, QString country) {
    const AppDialogOptions options{.badge = AppIcon::map,
                                   .title = "Select Regions in " + LocationFilter{country}.displayName(),
                                   .maxWidth = 560,
                                   .contentScrolls = false};
    return CustomAppDialog::show<QStringList>(context, options, [&country](const Close &close) {
        auto *selector = new RegionSelector(country, close);
        close.holdsInput([selector] { return selector->holdsInput(); });
        return selector;
    });
}
