#include "features/tour_setup/presentation/wizard_page.h"

#include "core/providers/connectivity_notifier.h"
#include "core/theme/measures.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"

WizardPage::WizardPage(const WizardPageSpec &spec, const QString &purpose)
    : scope(spec.scope),
      data(spec.data),
      onChanged(spec.onChanged),
      onNext(spec.onNext),
      column(new QVBoxLayout(this)) {
    column->setSpacing(Space::l);
    column->addWidget(new TextLabel(purpose, {.color = &AppTheme::hint, .size = 16, .lineHeight = 1.4}));
}

QWidget *WizardPage::firstStop() {
    const auto controls = findChildren<QWidget *>();
    const auto first = std::ranges::find_if(controls, &takesTab);
    return first == controls.end() ? nullptr : *first;
}

void WizardPage::requireConnection() const {
    if (scope.read(isOfflineProvider)) throw std::runtime_error("No internet connection");
}
