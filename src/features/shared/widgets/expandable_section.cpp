#include "features/shared/widgets/expandable_section.h"

#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/page_storage.h"
#include "core/widgets/steady_column.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QEvent>

namespace {

QString pageKey(const QString &storageKey) { return "section " + storageKey; }

QColor subtitleColor() { return textStyle(TextRole::bodySmall).color; }
QColor chevronColor() { return withOpacity(AppTheme::current().text, 0.5); }

QWidget *makeTitles(const QString &title, TextLabel *subtitle, IconLabel *chevron) {
    auto *titles = new QVBoxLayout;
    titles->setContentsMargins(Space::s, 0, 0, 0);
    titles->setSpacing(Space::xs);
    titles->addWidget(new TextLabel(title, {.role = TextRole::titleMedium}));
    titles->addWidget(subtitle);
    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    row->setSpacing(Space::s);
    row->addLayout(titles, 1);
    row->addWidget(chevron);
    return content;
}

} // namespace

void ExpandableSectionController::expand() const {
    if (section) section->expand();
}

void ExpandableSectionController::collapse() const {
    if (section) section->collapse();
}

ExpandableSection::ExpandableSection(ExpandableSectionSpec spec, QWidget *parent)
    : Card({.background = &AppTheme::surface, .border = &AppTheme::divider, .radius = Radius::control}, parent),
      key(pageKey(spec.storageKey.isEmpty() ? spec.title : spec.storageKey)),
      subtitle(new TextLabel({}, {.color = subtitleColor})),
      chevron(new IconLabel(AppIcon::chevronDown, {.color = chevronColor})),
      body(new QWidget),
      expanded(spec.initiallyExpanded) {
    header = new AppTapArea(makeTitles(spec.title, subtitle, chevron), {.borderRadius = Radius::control});
    header->setAccessibleName(spec.title);
    setSubtitle(spec.subtitle);
    auto *inside = new QVBoxLayout(body);
    inside->addWidget(new Divider(Qt::Horizontal, &AppTheme::divider));
    auto *padded = new QVBoxLayout;
    padded->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    padded->addWidget(spec.child);
    inside->addLayout(padded);

    auto *column = new SteadyColumn(this);
    column->setContentsMargins(1, 1, 1, 1);
    column->addWidget(header);
    column->addWidget(body, SteadyColumn::last);
    connect(header, &AppTapArea::clicked, this, &ExpandableSection::toggleExpansion);
    if (spec.controller) spec.controller->section = this;
    react();
}

void ExpandableSection::setSubtitle(const QString &text) {
    subtitle->setText(text);
    subtitle->setVisible(!text.isEmpty());
}

void ExpandableSection::expand() {
    if (!expanded) toggleExpansion();
}

void ExpandableSection::collapse() {
    if (expanded) toggleExpansion();
}

void ExpandableSection::beginExpanded(bool on) {
    if (storedOnPage(this, key).isValid()) return;
    expanded = on;
    react();
}

bool ExpandableSection::wasExpanded(const QWidget *part, const QString &storageKey) {
    return storedOnPage(part, pageKey(storageKey)).toBool();
}

void ExpandableSection::rememberExpanded(const QWidget *part, const QString &storageKey, bool on) {
    storeOnPage(part, pageKey(storageKey), on);
}

void ExpandableSection::toggleExpansion() {
    expanded = !expanded;
    react();
    storeOnPage(this, key, expanded);
}

void ExpandableSection::react() {
    body->setVisible(expanded);
    chevron->setIcon(expanded ? AppIcon::chevronUp : AppIcon::chevronDown);
    header->setAccessibleDescription(expanded ? "expanded" : "collapsed");
}

bool ExpandableSection::event(QEvent *event) {
    if (event->type() == QEvent::Polish || event->type() == QEvent::Show) { // only now it lies on its page
        if (const QVariant stored = storedOnPage(this, key); stored.isValid()) expanded = stored.toBool();
        react();
    }
    return Card::event(event);
}

#include "moc_expandable_section.cpp"
