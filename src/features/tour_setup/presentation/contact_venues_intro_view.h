#pragma once
// What comes after a tour was generated: its venues are written to.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class ContactVenuesIntroView : public QWidget {
public:
    ContactVenuesIntroView(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};

Task<> showContactVenuesIntro(QWidget *context, Scope &scope, QString tourId); // until the user goes back
