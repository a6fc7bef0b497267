#include "features/shared/widgets/check_row.h"

#include "core/theme/measures.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QSignalBlocker>

CheckRow::CheckRow(const QString &text, const QString &detail, QWidget *parent)
    : QWidget(parent), box(new QCheckBox), label(new TextLabel) {
    setText(text);
    box->setAccessibleDescription(detail);
    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::xs, Space::xs, Space::xs, Space::xs);
    row->setSpacing(Space::m);
    row->addWidget(box, 0, Qt::AlignTop);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(label);
    if (!detail.isEmpty())
        texts->addWidget(new TextLabel(detail, {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    row->addLayout(texts, 1);
    auto *area = new AppTapArea(content, {.borderRadius = Radius::small, .reachedByKeyboard = false});
    (new QVBoxLayout(this))->addWidget(area);
    setFocusProxy(box);
    connect(area, &AppTapArea::clicked, box, &QCheckBox::click);
    connect(box, &QCheckBox::toggled, this, &CheckRow::changed);
}

void CheckRow::setText(const QString &text) {
    label->setText(text);
    box->setAccessibleName(text);
}

bool CheckRow::isChecked() const { return box->isChecked(); }

void CheckRow::setChecked(bool on) {
    const QSignalBlocker quiet(box);
    box->setChecked(on);
}

#include "moc_check_row.cpp"
