#pragma once
// What the layouts have in common that fill row after row: they are as high as their width makes them.
#include <QLayout>

class FlowLayout : public QLayout {
public:
    ~FlowLayout() override;

    void addItem(QLayoutItem *item) override;
    int count() const override { return int(items.size()); }
    QLayoutItem *itemAt(int index) const override { return items.value(index); }
    QLayoutItem *takeAt(int index) override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override { return place({0, 0, width, 0}, false); }
    QSize minimumSize() const override;
    void setGeometry(const QRect &box) override;

protected:
    using QLayout::QLayout;
    virtual int place(const QRect &box, bool move) const = 0; // answers the height that it takes
    QList<QLayoutItem *> shownItems() const;

private:
    QList<QLayoutItem *> items;
};
