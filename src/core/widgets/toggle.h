#pragma once
// A switch for what takes effect at once. Its name is not shown: the row says it.
#include "core/theme/app_theme.h"

#include <QCheckBox>
#include <QVariantAnimation>

class Toggle : public QCheckBox {
    Q_OBJECT
public:
    explicit Toggle(const QString &accessibleName, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {scaled(44), scaled(26)}; }
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent *event) override;
    bool hitButton(const QPoint &position) const override { return rect().contains(position); }

private:
    QVariantAnimation slide;
};
