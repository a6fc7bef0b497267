#include "features/tour_setup/presentation/check_rows.h"

#include "core/widgets/divider.h"

#include <QBoxLayout>
#include <QCheckBox>

QWidget *checkRows(const QStringList &options, QStringList &chosen, std::function<void()> onChanged) {
    auto *rows = new QWidget;
    auto *column = new QVBoxLayout(rows);
    for (const QString &option : options) {
        if (option != options.first()) column->addWidget(new Divider);
        auto *box = new QCheckBox(QString(option).replace('&', "&&"));
        box->setChecked(chosen.contains(option));
        box->setMinimumHeight(44);
        box->setCursor(Qt::PointingHandCursor);
        QObject::connect(box, &QCheckBox::toggled, rows, [&chosen, option, onChanged](bool on) {
            on ? chosen.append(option) : void(chosen.removeOne(option));
            onChanged();
        });
        column->addWidget(box);
    }
    return rows;
}
