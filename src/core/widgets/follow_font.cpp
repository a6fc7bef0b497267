#include "core/widgets/follow_font.h"

#include <QEvent>
#include <QWidget>

namespace {

class FontFollower : public QObject {
public:
    FontFollower(QWidget *part, std::function<void()> react) : QObject(part), react(std::move(react)) {
        part->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::FontChange) react();
        return false;
    }

private:
    const std::function<void()> react;
};

} // namespace

void followFont(QWidget *part, std::function<void()> react) {
    react();
    new FontFollower(part, std::move(react));
}
