#include "core/widgets/when_shown.h"

#include <QEvent>
#include <QWidget>

namespace {

class Postponed : public QObject {
public:
    Postponed(QWidget *part, std::function<void()> work) : QObject(part), part(part), work(std::move(work)) {
        part->installEventFilter(this);
    }
    void run() {
        isDue = !part->isVisible();
        if (!isDue) work();
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::Show && isDue) run();
        return false;
    }

private:
    const QWidget *const part;
    const std::function<void()> work;
    bool isDue = false;
};

} // namespace

std::function<void()> whenShown(QWidget *part, std::function<void()> work) {
    auto *postponed = new Postponed(part, std::move(work));
    return [postponed] { postponed->run(); };
}
