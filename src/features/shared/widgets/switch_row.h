#pragma once
// A switch for what takes effect at once, beside its name and what it means. A click anywhere on the row asks for the
// other state; the row shows the one that it was told last.
//     connect(row, &SwitchRow::wanted, this, [this](bool on) { store(on); });
//     scope.watch(settingsProvider, row, [row](const auto &settings) { row->setChecked(settings.value().allowPlan); });
#include "core/theme/icons.h"

#include <QWidget>

#include <optional>

class TextLabel;
class Toggle;

struct SwitchRowSpec {
    QString title;
    QString description = {};
    std::optional<AppIcon> icon = {};
};

class SwitchRow : public QWidget {
    Q_OBJECT
public:
    explicit SwitchRow(const SwitchRowSpec &spec, QWidget *parent = nullptr);
    bool isChecked() const;
    void setChecked(bool on);
    void setTexts(const QString &title, const QString &description);

Q_SIGNALS:
    void wanted(bool on); // by the user

private:
    Toggle *const toggle;
    TextLabel *const title, *const description;
};
