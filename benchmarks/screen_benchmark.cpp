// A page of 500 cards with ten controls each: how long it takes to build, to change its theme and to scroll by a page.
#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "features/shared/widgets/custom_dropdown.h"

#include <QtWidgets>

#include <cstdio>
#include <ctime>

namespace {

QWidget *makeCard(int number) {
    auto *card = new Card({.shadows = AppStyles::shadowSubtle()});
    auto *column = new QVBoxLayout(card);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::s);
    const auto addRow = [column](std::initializer_list<QWidget *> widgets) {
        auto *row = new QHBoxLayout;
        for (QWidget *widget : widgets) row->addWidget(widget);
        column->addLayout(row);
    };
    addRow({new IconLabel(AppIcon::venue),
            new TextLabel(QString("Harbour Hall %1").arg(number), {.role = TextRole::titleMedium, .maxLines = 1}),
            new Toggle("Saved"), new IconButton(AppIcon::more, "More")});
    column->addWidget(
        new TextLabel("A hall with a long history and a stage of eight by six metres", {.role = TextRole::bodySmall}));
    addRow({new TextField({.label = "Contact"}),
            new CustomDropdown<int>({.label = "Status", .items = {{1, "Open"}, {2, "Confirmed"}}})});
    addRow({new QCheckBox("Contacted"), new Button("Details", {.kind = ButtonKind::text}),
            new Button("Write", {.icon = AppIcon::mail})});
    return card;
}

template<class F> double milliseconds(F work) {
    const std::clock_t start = std::clock(); // of the processor: other programs don't count
    work();
    return double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}

template<class F> double median(int times, F work) {
    QList<double> results;
    for (int i = 0; i < times; ++i) results << milliseconds(work);
    std::ranges::sort(results);
    return results[times / 2];
}

void report(const char *what, double measured, int goal) {
    std::printf("%-28s %7.1f ms   (goal: %d ms)\n", what, measured, goal);
}

} // namespace

int main(int argc, char **argv) {
    QApplication application(argc, argv);
    QApplication::setEffectEnabled(Qt::UI_General, false);
    applyTheme(AppTheme::dark());
    (void)makeCard(0); // fonts and icons are loaded

    std::unique_ptr<ScrollView> page;
    const double built = milliseconds([&page] {
        auto *content = new QWidget;
        auto *column = new QVBoxLayout(content);
        column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
        column->setSpacing(Space::l);
        for (int i = 0; i < 500; ++i) column->addWidget(makeCard(i));
        page = std::make_unique<ScrollView>(content);
    });
    const double shown = milliseconds([&page] {
        page->resize(1200, 900);
        page->show();
        QApplication::processEvents();
    });
    bool dark = true;
    const double themed = median(9, [&] {
        applyTheme((dark = !dark) ? AppTheme::dark() : AppTheme::light());
        QApplication::processEvents();
    });
    const double scrolled = median(21, [&] {
        page->verticalScrollBar()->setValue(page->verticalScrollBar()->value() + 900);
        page->repaint();
    });
    report("build 500 cards", built, 200);
    report("lay out and show them", shown, 200);
    report("change the theme", themed, 20);
    report("scroll by a page", scrolled, 6);
}
