#pragma once
// What a user sees who isn't signed in.
#include "core/state/scope.h"

#include <QWidget>

class Button;
class TextField;
class TextLabel;

class LoginScreen : public QWidget {
public:
    explicit LoginScreen(Scope &scope, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    QWidget *makeForm();
    void login();
    void tellRefusal(const QString &reason);
    void openPage(const QByteArray &path); // of the web site

    Scope &scope;
    QWidget *form;
    TextField *userName, *password;
    TextLabel *refusal;
    Button *signIn;
};
