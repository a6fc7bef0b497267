#pragma once
// A row that goes on in the next one when it is full.
#include <QLayout>
#include <QSize>

class WrapLayout : public QLayout {
public:
    explicit WrapLayout(QWidget *parent = nullptr, QSize spacing = {8, 8}, Qt::Alignment alignment = Qt::AlignLeft);
    ~WrapLayout() override;

    void addItem(QLayoutItem *item) override;
    int count() const override { return int(items.size()); }
    QLayoutItem *itemAt(int index) const override { return items.value(index); }
    QLayoutItem *takeAt(int index) override;
    Qt::Orientations expandingDirections() const override { return {}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect &box) override;

private:
    int place(const QRect &box, bool move) const; // answers the height that it takes

    QList<QLayoutItem *> items;
    QSize gap;
    Qt::Alignment alignment;
};
