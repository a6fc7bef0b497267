#pragma once
// The template of one kind of a tour's e-mails while it's edited on a screen. What is typed is stored like all texts of
// a tour; see TourTextKeeper. Pages have it in a TourTemplateSection; others show it in their own way:
//     new EmailTemplateInput(scope, booking->text(), {.onFocusLost = [this] { booking->store(); }});
#include "core/state/scope.h"
#include "features/settings/domain/email_templates.h"
#include "features/shared/widgets/text_controller.h"

class TourTextKeeper;

class TourTemplateEditing : public QObject {
public:
    TourTemplateEditing(Scope &scope, const QString &tourId, EmailKind kind, QObject *parent);
    TextController &text() const { return *body; }
    void store();
    void reset(); // to the user's own default, else to the built-in text

private:
    Scope &scope;
    const EmailKind kind;
    TextController *const body;
    TourTextKeeper *const keeper;
};
