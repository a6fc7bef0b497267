#pragma once
#include <QDrag>
#include <QDragLeaveEvent>
#include <QMouseEvent>

// A text whose words can be dragged away. The button is let go elsewhere then. Qt would take it for still pressed,
// look again and again where the pointer is, and begin the next drag there, which takes the user's next click.
//     class PageText : public DraggedText<QTextBrowser>
template<class Text> class DraggedText : public Text {
public:
    using Text::Text;

protected:
    void mouseMoveEvent(QMouseEvent *event) override {
        Text::mouseMoveEvent(event);
        const bool hasDragged = this->viewport()->template findChild<QDrag *>(); // Qt deletes it later
        if (!hasDragged) return;
        QDragLeaveEvent over; // ends the looking
        Text::dragLeaveEvent(&over);
    }
};
