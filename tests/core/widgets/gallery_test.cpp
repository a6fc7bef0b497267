#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "core/widgets/wrap_layout.h"
#include "support/screenshot.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

TEST(Gallery, widgets) {
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    column->setContentsMargins(24, 24, 24, 24);
    column->setSpacing(24);
    auto *cards = new QHBoxLayout;
    cards->setSpacing(24);
    for (const auto &shadow : {QList<BoxShadow>(), AppStyles::shadowSubtle(), AppStyles::shadowMedium(),
                               AppStyles::shadowElevated(), AppStyles::shadowPrimaryGlow()}) {
        auto *card = new Card({.shadows = shadow});
        auto *inside = new QVBoxLayout(card);
        inside->setContentsMargins(16, 16, 16, 16);
        inside->setSpacing(4);
        inside->addWidget(new TextLabel("Night at the Harbour", {.role = TextRole::titleMedium, .maxLines = 1}));
        inside->addWidget(new TextLabel("Hamburg, Berlin, Copenhagen and Stockholm in twelve days of autumn",
                                        {.role = TextRole::bodySmall, .maxLines = 2}));
        cards->addWidget(card);
    }
    column->addLayout(cards);
    auto *fields = new QGridLayout;
    fields->setSpacing(16);
    auto *wrong = new TextField({.label = "E-mail", .text = "nobody@", .icon = AppIcon::mail});
    wrong->setError("This is not an e-mail address.");
    auto *off = new TextField({.label = "Locked", .text = "Can't be changed"});
    off->setEnabled(false);
    fields->addWidget(new TextField({.label = "Tour name"}), 0, 0, Qt::AlignTop);
    fields->addWidget(new TextField({.label = "Tour name", .text = "Night at the Harbour"}), 0, 1, Qt::AlignTop);
    fields->addWidget(wrong, 0, 2, Qt::AlignTop);
    fields->addWidget(
        new TextField({.hint = "Search tours", .text = "Ham", .icon = AppIcon::search, .clearToolTip = "Clear search"}),
        1, 0, Qt::AlignTop);
    fields->addWidget(
        new TextField({.label = "Password", .text = "geheim", .helper = "At least eight characters", .password = true}),
        1, 1, Qt::AlignTop);
    fields->addWidget(off, 1, 2, Qt::AlignTop);
    fields->addWidget(new TextField({.label = "Notes", .lines = 3}), 2, 0, Qt::AlignTop);
    fields->addWidget(new TextField({.label = "Notes", .text = "Load-in at four.\nSound check at six.", .lines = 3}), 2,
                      1, Qt::AlignTop);
    column->addLayout(fields);
    auto *row = new QWidget;
    auto *wrap = new WrapLayout(row, {12, 12});
    auto *on = new Toggle("On");
    on->setChecked(true);
    auto *disabled = new Toggle("On");
    disabled->setEnabled(false);
    for (QWidget *w : QList<QWidget *>{on, new Toggle("Off"), disabled, new Spinner, new Spinner(40)})
        wrap->addWidget(w);
    column->addWidget(row);
    const QList<TextRole> roles{TextRole::displaySmall, TextRole::headlineMedium, TextRole::headlineSmall,
                                TextRole::titleLarge,   TextRole::titleMedium,    TextRole::titleSmall,
                                TextRole::bodyLarge,    TextRole::bodyMedium,     TextRole::bodySmall,
                                TextRole::labelLarge,   TextRole::labelMedium,    TextRole::labelSmall};
    auto *texts = new QWidget;
    auto *textWrap = new WrapLayout(texts, {24, 8});
    for (const TextRole role : roles) textWrap->addWidget(new TextLabel("Tour 2026", {.role = role}));
    column->addWidget(texts);
    column->addStretch();
    page.show();
    screenshot("widgets", page, {{1100, 760}});
}

} // namespace
