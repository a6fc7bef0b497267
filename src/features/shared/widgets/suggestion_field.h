#pragma once
// A text field from which a list of suggestions hangs while the user types. The focus stays in the field; the arrow
// keys and Enter choose.
//     auto *town = new SuggestionField({.label = "Town"});
//     connect(town, &TextField::textEdited, this, [=](const QString &text) { town->offer(townsLike(text)); });
#include "core/widgets/text_field.h"

class QListWidget;

class SuggestionField : public TextField {
    Q_OBJECT
public:
    explicit SuggestionField(TextFieldSpec spec = {}, QWidget *parent = nullptr);

    void offer(const QStringList &texts);
    void choose(const QString &text); // as the user does

Q_SIGNALS:
    void suggestionChosen(const QString &text);
    void suggestionsLeft(); // by Escape, or with the focus

protected:
    virtual bool takeUnmarked() { return false; } // Enter while none is marked; answers whether the key was for it
    bool eventFilter(QObject *object, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    bool steer(int key); // the list with the keyboard; answers whether the key was for it
    void closeOnceLeft();

    QListWidget *const list;
    QWidget *const panel; // holds the list
};
