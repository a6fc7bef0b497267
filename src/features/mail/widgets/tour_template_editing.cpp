#include "features/mail/widgets/tour_template_editing.h"

#include "features/mail/domain/mail_template.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/presentation/tour_text.h"

namespace {

TourText templateText(Scope &scope, EmailKind kind) {
    return {.read = [&scope,
                     kind](const Tour &tour) { return mailTemplate(kind, tour, scope.read(settingsProvider).data); },
            .write = noteText(templateNoteTitle(kind)).write};
}

} // namespace

TourTemplateEditing::TourTemplateEditing(Scope &scope, const QString &tourId, EmailKind kind, QObject *parent)
    : QObject(parent),
      scope(scope),
      kind(kind),
      body(new TextController({}, this)),
      keeper(new TourTextKeeper(scope, tourId, templateText(scope, kind), *body)) {}

void TourTemplateEditing::store() { keeper->store(); }

void TourTemplateEditing::reset() {
    body->setText(defaultMailTemplate(kind, scope.read(settingsProvider).data));
    keeper->store();
}
