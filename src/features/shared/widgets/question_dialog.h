#pragma once
// A heading, a text and a row of buttons that each give an answer: what the application's short questions are made of.
#include "core/theme/button_style.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QVBoxLayout>

template<class T> struct QuestionButton {
    QString label;
    std::optional<T> answer; // none closes the dialog as its close button does
    ButtonLook look;
    bool isDefault = false;
};

template<class T> struct Question {
    std::optional<AppIcon> icon; // above the title
    ThemeColor iconColor = &AppTheme::primary;
    QString title;
    TextLook titleLook;
    int gap = 24; // below the title
    QString text;
    TextLook textLook;
    int gapAboveButtons = 32;
    QList<QuestionButton<T>> buttons;
    QSize buttonSpacing = {12, 12};
    AppDialogOptions dialog;
};

inline ButtonLook plainAnswer(QSize padding) {
    return {.kind = ButtonKind::outlined, .padding = padding, .weight = 600};
}
inline ButtonLook positiveAnswer(QSize padding, ThemeColor background = &AppTheme::primary) {
    return {.kind = ButtonKind::filled,
            .background = background,
            .foreground = QColor(Qt::black),
            .padding = padding,
            .weight = 600};
}

template<class T> Task<std::optional<T>> askQuestion(QWidget *context, Question<T> question) {
    const AppDialogOptions options = question.dialog;
    return CustomAppDialog::show<T>(context, options, [&question](auto close) {
        auto *content = new QWidget;
        content->setAccessibleDescription(question.text);
        auto *column = new QVBoxLayout(content);
        question.titleLook.alignment = question.textLook.alignment = Qt::AlignHCenter;
        if (question.icon) {
            const IconLook look{.color = question.iconColor, .size = 48};
            column->addWidget(new IconLabel(*question.icon, look), 0, Qt::AlignHCenter);
            column->addSpacing(16);
        }
        column->addWidget(new TextLabel(question.title, question.titleLook));
        column->addSpacing(question.gap);
        auto *text = new TextLabel(question.text, question.textLook);
        if (question.dialog.contentScrolls) {
            column->addWidget(text);
        } else {                                                // the text alone does, and the buttons stay in sight
            text->setContentsMargins(Space::m, 0, Space::m, 0); // beside the scroll bar
            column->addWidget(new ScrollView(text), 1);
        }
        column->addSpacing(question.gapAboveButtons);
        auto *row = new WrapLayout(nullptr, question.buttonSpacing, Qt::AlignHCenter);
        column->addLayout(row);
        for (const QuestionButton<T> &each : question.buttons) {
            auto *button = new Button(each.label, each.look);
            button->setDefault(each.isDefault);
            button->setMinimumWidth(1); // a long answer is cut in a narrow window
            row->addWidget(button);
            QObject::connect(button, &Button::clicked, content, [close, answer = each.answer] { close(answer); });
        }
        return content;
    });
}
