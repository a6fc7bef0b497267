#pragma once
// Full-size pages that lie over each other. Only the topmost is shown; those below keep their state. What floats over
// the pages is a child of the stack, too.
#include <QMap>
#include <QWidget>

class PageStack : public QWidget {
    Q_OBJECT
public:
    using QWidget::QWidget;
    void setPage(int layer, QWidget *page); // in place of the layer's page; none takes it away
    void focusPage();
    QWidget *page(int layer) const { return pages.value(layer); }

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *topmost() const { return pages.isEmpty() ? nullptr : pages.last(); }

    QMap<int, QWidget *> pages;
};
