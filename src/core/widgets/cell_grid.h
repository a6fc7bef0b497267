#pragma once
// Cells in rows that the pointer and the arrow keys can reach. It knows them by a number that goes on from page to
// page.
#include <QWidget>

#include <functional>
#include <optional>

class CellGrid : public QWidget {
public:
    CellGrid(int columns, int headerHeight);

    std::function<void(int cell)> activated;
    std::function<void(int cell)> reached;     // by an arrow key, perhaps on another page
    std::function<bool(int cell)> leavesEnter; // to the dialog around it

protected:
    virtual int firstCell() const = 0; // of the page; the cells before it in its row are empty
    virtual int cellCount() const = 0;
    virtual int emptyBefore() const { return 0; }
    virtual bool isAllowed(int cell) const = 0;
    virtual int cursor() const = 0; // where the arrow keys start
    virtual int rowHeight() const = 0;
    virtual void paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) = 0;
    virtual int pageStep(int pages) const = 0;

    QRectF boxOf(int cell) const;
    std::optional<int> cellAt(QPointF position) const;
    int rows() const { return (emptyBefore() + cellCount() + columns - 1) / columns; }

    void paintEvent(QPaintEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

    const int columns, headerHeight;

private:
    void hover(std::optional<int> cell);
    std::optional<int> hovered;
    bool byKeyboard = false;
};
