#include "features/tours/presentation/welcome_screen.h"

#include "core/widgets/text_label.h"
#include "features/auth/providers/auth_state_notifier.h"

#include <QBoxLayout>

WelcomeScreen::WelcomeScreen(Scope &scope, QWidget *parent) : QWidget(parent) {
    auto *greeting = new TextLabel({}, {.role = TextRole::headlineMedium, .alignment = Qt::AlignCenter});
    (new QVBoxLayout(this))->addWidget(greeting);
    scope.watch(signedInUserProvider, this, [greeting](const std::optional<AppUser> &user) {
        greeting->setText(user && !user->displayName.isEmpty() ? "Welcome back, " + user->displayName
                                                               : "Welcome to Velquarin");
    });
}
