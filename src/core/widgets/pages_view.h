#pragma once
// The pages of a document, one below the other, each as wide as the view. Who knows what is on them paints it.
#include <QAbstractScrollArea>

class PagesView : public QAbstractScrollArea {
    Q_OBJECT
public:
    // At least one, in any unit: their shape counts.
    explicit PagesView(const QList<QSizeF> &sizes, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {1000, 1000}; }

protected:
    virtual void paintPage(QPainter &painter, int page, const QRect &box) = 0; // the paper is there
    QRect boxOf(int page) const;                                               // in the viewport
    std::pair<int, int> pagesInSight() const;                                  // the first and the last

    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void layOut();
    int pageAt(int y) const;

    const QList<QSizeF> sizes;
    QList<QRect> boxes; // as if nothing were scrolled
};
