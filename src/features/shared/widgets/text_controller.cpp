#include "features/shared/widgets/text_controller.h"

TextController::TextController(QString text, QObject *parent) : QObject(parent), current(std::move(text)) {}

void TextController::setText(const QString &text) {
    if (text == current) return;
    current = text;
    Q_EMIT textChanged(current);
}

#include "moc_text_controller.cpp"
