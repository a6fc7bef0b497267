#pragma once
// A switch for what takes effect at once. Its name is not shown: the row says it.
#include <QCheckBox>
#include <QVariantAnimation>

class Toggle : public QCheckBox {
    Q_OBJECT
public:
    explicit Toggle(const QString &accessibleName, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {44, 26}; }
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent *event) override;
    bool hitButton(const QPoint &position) const override { return rect().contains(position); }

private:
    QVariantAnimation slide;
};
