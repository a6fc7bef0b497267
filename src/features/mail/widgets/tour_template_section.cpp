#include "features/mail/widgets/tour_template_section.h"

#include "core/widgets/column.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/email_template_section.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_rights_provider.h"

TourTemplateSection::TourTemplateSection(Scope &scope, const QString &tourId, TourTemplateSpec given, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      spec(std::move(given)),
      editing(new TourTemplateEditing(scope, tourId, spec.kind, this)) {
    columnIn(this);
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        if (isReadOnly != rights.isReadOnly) make(rights.isReadOnly);
    });
}

void TourTemplateSection::make(bool onlyLooks) {
    isReadOnly = onlyLooks;
    delete section;
    EmailTemplateSectionSpec shown{.title = spec.title,
                                   .description = spec.description,
                                   .variables = spec.variables,
                                   .onFocusLost = [this] { editing->store(); },
                                   .readOnly = onlyLooks,
                                   .header = spec.makeHeader ? spec.makeHeader() : nullptr,
                                   .footer = spec.makeFooter ? spec.makeFooter() : nullptr};
    if (!onlyLooks) shown.onReset = [this] { (void)reset(); };
    auto *made = new EmailTemplateSection(scope, editing->text(), shown);
    made->expand();
    layout()->addWidget(section = made);
}

Task<> TourTemplateSection::reset() {
    const auto &[title, text, confirm, done] = spec.reset;
    if (!co_await showConfirmationDialog(this, title, text, confirm, {.isDestructive = true})) co_return;
    editing->reset();
    if (!done.isEmpty()) showSnackBar({.text = done, .context = this});
}
