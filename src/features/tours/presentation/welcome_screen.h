#pragma once
#include <QWidget>

class Scope;

// What the workspace shows while no tour is open.
class WelcomeScreen : public QWidget {
public:
    explicit WelcomeScreen(Scope &scope, QWidget *parent = nullptr);
};
