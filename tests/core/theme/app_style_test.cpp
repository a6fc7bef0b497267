#include "core/theme/apply_theme.h"

#include "core/widgets/button.h"
#include "support/screenshot.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

QWidget *row(const QList<QWidget *> &widgets) {
    auto *box = new QWidget;
    auto *layout = new QHBoxLayout(box);
    layout->setSpacing(12);
    for (QWidget *widget : widgets) layout->addWidget(widget);
    layout->addStretch();
    return box;
}

template<class W> W *with(W *widget, auto... set) {
    (set(widget), ...);
    return widget;
}
const auto disabled = [](QWidget *w) { w->setEnabled(false); };
const auto on = [](QAbstractButton *b) {
    b->setCheckable(true);
    b->setChecked(true);
};

TEST(AppStyle, paintsEveryWindowAgainInTheNewTheme) {
    Button button("");
    const auto face = [&] { return button.grab().toImage().pixelColor(button.width() / 2, 3).rgb(); };
    const ButtonStyle plain{.kind = ButtonKind::filled, .background = &AppTheme::hint};
    button.setLook(plain);
    applyTheme(AppTheme::light());
    EXPECT_EQ(face(), 0xFF64748B);
    applyTheme(AppTheme::dark());
    EXPECT_EQ(face(), 0xFF94A3B8);
}

TEST(AppStyle, scrollBarThumbGoesWhereItIsDragged) {
    applyTheme(AppTheme::light());
    QScrollBar bar(Qt::Vertical);
    bar.setRange(0, 1000);
    bar.setPageStep(100);
    bar.resize(12, 400);
    bar.show();
    QTest::mousePress(&bar, Qt::LeftButton, {}, {6, 10});
    QTest::mouseMove(&bar, {6, 210});
    QTest::mouseRelease(&bar, Qt::LeftButton, {}, {6, 210});
    EXPECT_NEAR(bar.value(), 550, 15); // 200 of the 364 pixels that the thumb can travel
}

TEST(AppStyle, gallery) {
    applyTheme(AppTheme::light());
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    column->setContentsMargins(24, 24, 24, 24);
    column->setSpacing(16);
    for (const auto kind : {ButtonKind::elevated, ButtonKind::filled, ButtonKind::outlined, ButtonKind::text}) {
        auto *busy = new Button("Busy", {.kind = kind});
        busy->setBusy(true);
        column->addWidget(row({new Button("Save Changes", {.kind = kind}),
                               new Button("Add Tour", {.kind = kind, .icon = AppIcon::add}),
                               with(new Button("Disabled", {.kind = kind, .icon = AppIcon::save}), disabled), busy}));
    }
    column->addWidget(
        row({new IconButton(AppIcon::edit, "Edit"),
             new IconButton(AppIcon::trash, "Delete", {.foreground = &AppTheme::error}),
             with(new IconButton(AppIcon::more, "More"), disabled), new QPushButton("Plain"), new QToolButton}));
    column->addWidget(row({new QCheckBox("Unchecked"), with(new QCheckBox("Checked"), on),
                           with(new QCheckBox("Disabled"), on, disabled), new QRadioButton("One"),
                           with(new QRadioButton("Two"), on)}));
    auto *combo = new QComboBox;
    combo->addItems({"Berlin", "Hamburg"});
    column->addWidget(
        row({with(new QLineEdit, [](auto *e) { e->setPlaceholderText("Search tours"); }), new QLineEdit("Typed text"),
             with(new QLineEdit("Disabled"), disabled), combo, new QSpinBox}));
    auto *tabs = new QTabBar;
    for (const char *text : {"Plan", "Promote", "Contracts", "Invoices"}) tabs->addTab(text);
    column->addWidget(tabs);
    auto *slider = new QSlider(Qt::Horizontal);
    slider->setValue(40);
    slider->setMinimumWidth(200);
    auto *progress = new QProgressBar;
    progress->setValue(60);
    progress->setMinimumWidth(200);
    column->addWidget(row({slider, progress}));
    auto *table = new QTableWidget(6, 3);
    table->setHorizontalHeaderLabels({"Venue", "City", "Capacity"});
    for (int i = 0; i < 6; ++i)
        for (int j = 0; j < 3; ++j) table->setItem(i, j, new QTableWidgetItem(QString("Cell %1/%2").arg(i).arg(j)));
    table->selectRow(1);
    table->verticalHeader()->hide();
    column->addWidget(table);
    auto *text = new QTextEdit("Some text in several lines\nSecond line");
    text->setFixedHeight(90);
    column->addWidget(text);
    auto *menu = new QMenu(&page);
    menu->addAction(icon(AppIcon::edit), "&Edit", QKeySequence("Ctrl+E"), [] {});
    menu->addAction(icon(AppIcon::copy), "Duplicate")->setEnabled(false);
    menu->addSeparator();
    menu->addMenu("More")->addAction("x");
    menu->addAction("Delete");
    screenshot("style", page, {{900, 1000}});
    menu->setActiveAction(menu->actions()[0]);
    screenshot("menu", *menu, {menu->sizeHint()});
}

} // namespace
