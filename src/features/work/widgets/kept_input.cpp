#include "features/work/widgets/kept_input.h"

#include "core/async/clock.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/text_controller.h"
#include "features/shared/widgets/toasts.h"
#include "features/work/domain/typed_input.h"
#include "features/work/providers/unsaved_work.h"

#include <QBoxLayout>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

QWidget *makeNotice(const QString &text, const QWidget *page, const std::function<void()> &discard) {
    auto *notice = new QWidget;
    notice->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // the dialog stays as wide as it was
    auto *box = new AppInfoBox(text);
    auto *place = new QVBoxLayout(notice);
    const QMargins margins = page->layout()->contentsMargins(); // it stands above the page's fields
    place->setContentsMargins(margins.left(), 0, margins.right(), Space::l);
    place->addWidget(box);
    auto *discarding = new Button(
        "Discard Changes", {.kind = ButtonKind::text, .padding = QSize(0, 4), .minimumHeight = ButtonHeight::inText});
    auto *hiding =
        new IconButton(AppIcon::close, "Hide This Message",
                       {.foreground = &AppTheme::hint, .iconSize = 18, .minimumHeight = ButtonHeight::inText});
    for (Button *button : {discarding, static_cast<Button *>(hiding)}) {
        QObject::connect(button, &Button::clicked, notice, &QWidget::hide);
        QObject::connect(button, &Button::clicked, notice, &QObject::deleteLater);
    }
    box->addBelow(discarding);
    box->layout()->addWidget(hiding);
    box->layout()->setAlignment(hiding, Qt::AlignTop);
    QObject::connect(discarding, &Button::clicked, page, discard);
    QObject::connect(page, &QObject::destroyed, notice, &QObject::deleteLater);
    return notice;
}

} // namespace

InputPart::InputPart(TextField *field)
    : name(field->focusProxy()->accessibleName()),
      read([field] { return field->text(); }),
      show([field](const Json &text) {
          field->setText(text.toString());
          if (field->textEdit()) field->textEdit()->moveCursor(QTextCursor::End); // to go on there
      }) {}

InputPart::InputPart(QString name, TextController *text)
    : name(std::move(name)),
      read([text] { return text->text(); }),
      show([text](const Json &typed) { text->setText(typed.toString()); }) {}

InputPart::InputPart(QString name, std::function<Json()> read, std::function<void(const Json &)> show)
    : name(std::move(name)), read(std::move(read)), show(std::move(show)) {}

KeptInput::KeptInput(Scope &scope, QWidget *content, const QString &form, const QList<InputPart> &parts)
    : QObject(content),
      scope(scope),
      unsaved(std::static_pointer_cast<UnsavedWork>(scope.notifier(unsavedWorkProvider).shared_from_this())),
      form(form),
      parts(parts),
      opened(entered()) {
    resume(content);
    (void)keepRegularly();
}

void KeptInput::resume(QWidget *content) {
    const ResumedInput left = resumedInput(opened, unsaved->contentOf(form));
    if (left.parts.isEmpty()) return;
    const auto show = [parts = parts, left = left.parts](const JsonObject &values) {
        for (const InputPart &part : parts)
            if (left.contains(part.name)) part.show(values[part.name]);
    };
    show(left.parts);
    const QString news = " Changed elsewhere since: " + left.changedMeanwhile.join(", ") + ". Saving replaces that.";
    offerToDiscard(content, [show, opened = opened] { show(opened); }, left.changedMeanwhile.isEmpty() ? "" : news);
}

// No control has to tell of its changes, and no key waits.
Task<> KeptInput::keepRegularly() {
    const auto clock = scope.read(clockProvider);
    while (!isOver) {
        unsaved->keep(form, typedInput(opened, entered()));
        co_await clock->delay(500ms);
    }
}

void KeptInput::leave(bool isDone) {
    if (std::exchange(isOver, true)) return;
    unsaved->keep(form, isDone ? Json() : typedInput(opened, entered()));
}

JsonObject KeptInput::entered() const {
    JsonObject values;
    for (const InputPart &part : parts) values.set(part.name, part.read());
    return values;
}

void offerToDiscard(QWidget *page, std::function<void()> discard, const QString &details) {
    const auto offer = [page, discard = std::move(discard), details] {
        const QString text = "These are your changes from before. They are not saved yet." + details;
        if (auto *dialog = CustomAppDialog::around(page)) return dialog->addNotice(makeNotice(text, page, discard));
        showSnackBar({.text = text,
                      .duration = 8s,
                      .topic = unsavedWorkTopic,
                      .action = "Discard Changes",
                      .onAction =
                          [page = QPointer(page), discard] {
                              if (page) discard();
                          },
                      .context = page});
    };
    QTimer::singleShot(0, page, offer); // when it stands in the window
}
