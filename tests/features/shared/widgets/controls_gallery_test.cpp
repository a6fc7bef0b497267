// All basic controls side by side, for people to look at: SCREENSHOTS=/tmp/pictures ./test controls_gallery
#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_field.h"
#include "core/widgets/toggle.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/app_key_value_row.h"
#include "features/shared/widgets/app_stats_card.h"
#include "features/shared/widgets/expandable_section.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "support/cut_controls.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

template<class W> W *disabled(W *widget) {
    widget->setEnabled(false);
    return widget;
}
template<class W> W *checked(W *widget) {
    widget->setCheckable(true);
    widget->setChecked(true);
    return widget;
}
template<class W> W *hovered(W *widget) {
    widget->setAttribute(Qt::WA_UnderMouse);
    return widget;
}
template<class W> W *pressed(W *widget) {
    widget->setDown(true);
    return widget;
}
template<class W> W *busy(W *widget) {
    widget->setBusy(true);
    return widget;
}

class Gallery : public QWidget {
public:
    Gallery() : column(new QVBoxLayout(this)) {
        column->setContentsMargins(24, 24, 24, 24);
        column->setSpacing(14);
        buttons();
        choices();
        fields();
        boxes();
        column->addStretch();
    }

    Button *focused = new Button("Focused");

private:
    void add(const QList<QWidget *> &widgets) {
        auto *row = new QWidget;
        auto *wrap = new WrapLayout(row, {12, 10});
        for (QWidget *widget : widgets) wrap->addWidget(widget);
        column->addWidget(row);
    }

    void buttons() {
        for (const auto kind : {ButtonKind::elevated, ButtonKind::filled, ButtonKind::outlined, ButtonKind::text})
            add({new Button("Save", {.kind = kind}), new Button("Add Tour", {.kind = kind, .icon = AppIcon::add}),
                 hovered(new Button("Hovered", {.kind = kind})), pressed(new Button("Pressed", {.kind = kind})),
                 disabled(new Button("Disabled", {.kind = kind})),
                 busy(new Button("Sending", {.kind = kind, .icon = AppIcon::send}))});
        for (const int height : {ButtonHeight::row, ButtonHeight::bar, ButtonHeight::main})
            add({new Button("Find Venues", {.icon = AppIcon::search, .minimumHeight = height}),
                 new Button("Add Venue", {.kind = ButtonKind::filled, .minimumHeight = height}),
                 new Button("Skip", {.kind = ButtonKind::outlined, .minimumHeight = height}),
                 new Button("Not now", {.kind = ButtonKind::text, .minimumHeight = height}),
                 new IconButton(AppIcon::edit, "Edit", {.minimumHeight = height})});
        add({focused, new IconButton(AppIcon::edit, "Edit"), hovered(new IconButton(AppIcon::copy, "Copy")),
             disabled(new IconButton(AppIcon::trash, "Delete"))});
    }

    void choices() {
        auto *partly = new QCheckBox("Some");
        partly->setCheckState(Qt::PartiallyChecked);
        add({new QCheckBox("Off"), checked(new QCheckBox("On")), partly, disabled(checked(new QCheckBox("Locked"))),
             new QRadioButton("Off"), checked(new QRadioButton("On")), new Toggle("Off"), checked(new Toggle("On")),
             disabled(checked(new Toggle("Locked"))), new Spinner});
        add({new AppControlTile("Include promoters and booking agencies", true,
                                "They answer for several venues at once."),
             disabled(new AppControlTile("Only verified contacts", false, "Not available offline"))});
    }

    void fields() {
        auto *wrong = new TextField({.label = "Email", .text = "nobody@", .icon = AppIcon::mail});
        wrong->setError("This is not an email address. Write it like name@example.com.");
        column->addWidget(new ResponsiveFormFields(
            {new TextField({.label = "Tour name"}),
             new TextField({.label = "Tour name",
                            .text = "A name that is much longer than the field in which it has to be written"}),
             wrong, new TextField({.label = "Password", .text = "secret", .password = true}),
             disabled(new TextField({.label = "Locked", .text = "Berlin"}))},
            {.maxColumns = 3}));
    }

    void boxes() {
        auto *left = new QVBoxLayout, *right = new QVBoxLayout;
        QList<QWidget *> halves;
        for (auto *each : {left, right}) {
            each->setSpacing(12);
            halves << new QWidget;
            halves.last()->setLayout(each);
        }
        column->addWidget(new ResponsiveFormFields(halves));
        left->addWidget(new AppInfoBox("You can get venue capacities, locations and view all venues on a map or list "
                                       "in the 'Venue List' section below."));
        auto *stats = new QHBoxLayout;
        stats->setSpacing(12);
        stats->addWidget(new AppStatsCard("1,284", "Venues Found"));
        stats->addWidget(new AppStatsCard("36", "Artists Scanned"));
        left->addLayout(stats);
        left->addStretch();
        auto *values = new QWidget;
        auto *lines = new QVBoxLayout(values);
        lines->addWidget(new AppKeyValueRow("Guarantee", "€ 2,500.00"));
        lines->addWidget(new AppKeyValueRow("Paid", "Not yet", {.valueColor = &AppTheme::error}));
        right->addWidget(new ExpandableSection({.title = "Payment",
                                                .subtitle = "What was agreed with the venue",
                                                .child = values,
                                                .initiallyExpanded = true}));
        right->addWidget(new ExpandableSection({.title = "Hospitality", .child = new QWidget}));
        right->addStretch();
    }

    QVBoxLayout *column;
};

void showWithFocus(Gallery &gallery) {
    showActive(gallery);
    QTest::keyClick(&gallery, Qt::Key_Tab); // rings are shown to those who use the keyboard
    gallery.focused->setFocus(Qt::TabFocusReason);
}

TEST(ControlsGallery, fitsIntoItsWindow) {
    Gallery gallery;
    showWithFocus(gallery);
    screenshot("controls", gallery, {{1100, 900}, {400, 1900}});
    for (const QSize size : {QSize(1100, 900), QSize(400, 1900)}) {
        gallery.resize(size);
        runPending();
        EXPECT_EQ(cutControls(gallery), QStringList()) << size.width();
    }
}

TEST(ControlsGallery, fitsWithTextsTwiceAsLarge) {
    AppTheme theme = AppTheme::light();
    theme.textScale = 2;
    applyTheme(theme);
    Gallery gallery;
    showWithFocus(gallery);
    screenshot("controls-large", gallery, {{1100, 2500}});
    gallery.resize(1100, 2500);
    runPending();
    EXPECT_EQ(cutControls(gallery), QStringList());
    applyTheme(AppTheme::light());
}

TEST(ControlsGallery, calendar) {
    QWidget window;
    window.resize(400, 560);
    window.show();
    (void)AppDatePicker::pickDate(
        &window,
        {.initialDates = {QDate(2026, 3, 9), QDate(2026, 3, 13)}, .rangeMode = true, .firstDate = QDate(2026, 3, 3)});
    screenshot("calendar", window, {{400, 560}});
}

} // namespace
