#include "features/shared/widgets/limit_dialog.h"

#include "features/shared/widgets/custom_app_dialog.h"

#include <QEvent>

namespace {

class DialogLimiter : public QObject {
public:
    DialogLimiter(QWidget *content, std::function<QSize(QSize)> largest)
        : QObject(content), content(content), largest(std::move(largest)) {
        content->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() == QEvent::Show && object == content) {
            content->window()->installEventFilter(this);
            limit();
        }
        if (event->type() == QEvent::Resize && object == content->window()) limit();
        return false;
    }

private:
    void limit() {
        if (auto *dialog = CustomAppDialog::around(content)) dialog->setMaxSize(largest(content->window()->size()));
    }

    QWidget *const content;
    const std::function<QSize(QSize)> largest;
};

} // namespace

void limitDialog(QWidget *content, std::function<QSize(QSize window)> largest) {
    new DialogLimiter(content, std::move(largest));
}
