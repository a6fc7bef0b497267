#include "core/widgets/follow_width.h"

#include <QEvent>
#include <QPointer>
#include <QWidget>

namespace {

class WidthFollower : public QObject {
public:
    WidthFollower(QWidget *part, std::function<void(bool)> react, int widthOfWide)
        : QObject(part), part(part), react(std::move(react)), widthOfWide(widthOfWide) {
        part->installEventFilter(this);
        look();
    }

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() == QEvent::Resize && object == window) look();
        if (event->type() == QEvent::Polish || event->type() == QEvent::Show)
            look(); // it may lie in another window now
        return false;
    }

private:
    void look() {
        if (window != part->window()) {
            if (window && window != part) window->removeEventFilter(this);
            window = part->window();
            window->installEventFilter(this);
        }
        const bool wide = window->width() >= widthOfWide;
        if (wide != last) react(*(last = wide));
    }

    QWidget *const part;
    QPointer<QWidget> window;
    std::function<void(bool)> react;
    const int widthOfWide;
    std::optional<bool> last;
};

} // namespace

void followWidth(QWidget *part, std::function<void(bool)> react, int widthOfWide) {
    new WidthFollower(part, std::move(react), widthOfWide);
}
