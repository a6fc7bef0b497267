#pragma once
// The first steps of a new user: role, date format, look and e-mail program. Each choice counts as soon as it is made.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class Button;
class PageSlider;
class QBoxLayout;
class SelectionCard;
class SettingsNotifier;
class StepBar;
class TextLabel;

class OnboardingScreen : public QWidget {
public:
    explicit OnboardingScreen(Scope &scope, QWidget *parent = nullptr); // while there are settings

protected:
    void showEvent(QShowEvent *event) override;

private:
    struct Choice;
    QBoxLayout *addStep(const QString &title, const QString &subtitle); // whose cards go into it
    void addChoices(QBoxLayout *column, const QList<Choice> &choices, bool compact = false);
    void addDateFormats(QBoxLayout *column);
    void addEmailProviders(QBoxLayout *column);
    QWidget *makeFooter();

    void goTo(int step);
    void goOn(); // from this step
    void chooseEmail(const std::optional<QString> &provider);
    Task<> connectEmail(); // stays at this step when the sign-in fails
    Task<bool> signInTo(std::optional<QString> provider);

    Scope &scope;
    SettingsNotifier &settings;
    TextLabel *position;
    StepBar *bar;
    PageSlider *pages;
    Button *back, *forward;
    std::optional<QString> emailProvider; // none is the default program of the system
    QList<std::pair<std::optional<QString>, SelectionCard *>> emailCards;
};
