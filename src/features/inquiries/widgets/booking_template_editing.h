#pragma once
// The template of a tour's booking inquiries while it's edited on a screen. What is typed is stored like all texts of a
// tour; see TourTextKeeper.
//     new EmailTemplateInput(scope, booking->text(), {.onFocusLost = [this] { booking->store(); }});
#include "core/state/scope.h"
#include "features/shared/widgets/text_controller.h"

class TourTextKeeper;

class BookingTemplateEditing : public QObject {
public:
    BookingTemplateEditing(Scope &scope, const QString &tourId, QObject *parent);
    TextController &text() const { return *body; }
    void store();
    void reset(); // to the user's own default, else to the built-in text

private:
    Scope &scope;
    TextController *const body;
    TourTextKeeper *const keeper;
};
