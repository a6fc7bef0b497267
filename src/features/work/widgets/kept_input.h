#pragma once
// What is entered into a dialog and saved by its button outlasts the program: it is there again when the same dialog is
// opened the next time, until it is saved or given up. A dialog joins with one line, once it shows what is stored:
//
//     keepInput(scope, close, this, "venue contact/" + tourId + '/' + venueKey, {firstName, lastName, email});
#include "core/state/scope.h"
#include "core/values/json.h"
#include "features/shared/widgets/custom_app_dialog.h"

class TextController;
class TextField;
class UnsavedWork;

struct InputPart {
    InputPart(TextField *field); // known by its label
    InputPart(QString name, TextController *text);
    InputPart(QString name, std::function<Json()> read, std::function<void(const Json &)> show);

    QString name; // as the user calls it
    std::function<Json()> read;
    std::function<void(const Json &)> show;
};

class KeptInput : public QObject {
public:
    KeptInput(Scope &scope, QWidget *content, const QString &form, const QList<InputPart> &parts);
    void leave(bool isDone); // it is saved or given up; else it goes on another time

private:
    void resume(QWidget *content);
    Task<> keepRegularly();
    JsonObject entered() const;

    Scope &scope;
    const std::shared_ptr<UnsavedWork> unsaved; // of the user who writes here, also once he is signed out
    const QString form;                         // as it knows it
    const QList<InputPart> parts;
    const JsonObject opened;
    bool isOver = false;
};

template<class T>
void keepInput(Scope &scope, const CustomAppDialog::Closer<T> &close, QWidget *content, const QString &form,
               const QList<InputPart> &parts) {
    close.onLeave([kept = new KeptInput(scope, content, form, parts)](bool isDone) { kept->leave(isDone); });
}

inline const QString unsavedWorkTopic = "unsaved work"; // of the messages about it

// What a page or a dialog has begun with is from before. The details go along with the message.
void offerToDiscard(QWidget *page, std::function<void()> discard, const QString &details = {});
