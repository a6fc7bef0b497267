#pragma once
// Shows a column that may be taller than its place: as high as the content when there is room, else it scrolls.
#include <QScrollArea>

class ScrollView : public QScrollArea {
    Q_OBJECT
public:
    explicit ScrollView(QWidget *content, QWidget *parent = nullptr);

    void keepBarBeside(); // where controls reach to the right edge of the content; else the bar lies over that
    void openWhereLeft(const QString &name); // where the last view of this name on the page stood

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    int heightForWidth(int width) const override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

    bool isOpen = false; // and laid out

private:
    QString key; // of its position
};

QScrollArea *scrollAreaAround(const QWidget *widget); // the nearest that it scrolls in, or none

// Whether a turn of the wheel goes on scrolling the page: that brought the widget below the pointer, which rests since.
bool isScrolledPast(const QWidget *widget);
