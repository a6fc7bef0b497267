#include "features/tour_setup/presentation/step_venue_instructions.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/tour_setup/domain/wizard_steps.h"

namespace {

constexpr const char *suggestions[] = {
    "Prefer listening rooms or seated theatres",
    "Avoid festival stages — headline club shows only",
    "All-ages venues only",
    "Outdoor amphitheatres preferred",
    "Only independent venues, no chain/corporate venues",
    "Prefer LGBTQ+-friendly spaces",
    "Avoid venues with a history of poor sound quality",
    "Basement/DIY spaces are fine",
};

class Suggestion : public Button { // gets shorter in a narrow window
public:
    explicit Suggestion(const QString &phrase)
        : Button(phrase, {.kind = ButtonKind::outlined,
                          .background = AppColors::elevatedCardBackground,
                          .foreground = &AppTheme::text,
                          .padding = QSize(12, 6),
                          .radius = 17,
                          .weight = 500,
                          .fontSize = 13,
                          .minimumHeight = ButtonHeight::row}) {
        setPlainToolTip(this, phrase);
        setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    }
    QSize minimumSizeHint() const override { return {0, Button::minimumSizeHint().height()}; }
};

} // namespace

StepVenueInstructions::StepVenueInstructions(const WizardPageSpec &spec)
    : WizardPage(spec,
                 "Any specific preferences for venues on this tour? Our AI will prioritize venues that match your "
                 "suggestions, but can fall back to other available venues if needed."),
      instructions(new TextField({.hint = "e.g. Prefer listening rooms, avoid festival stages, all-ages venues only...",
                                  .text = data.venueInstructions,
                                  .lines = 4,
                                  .grows = true})) {
    instructions->textEdit()->moveCursor(QTextCursor::End); // to go on there
    column->addWidget(instructions);
    column->addWidget(new TextLabel("Suggestions — tap to add:", {.weight = 600}));
    auto *chips = new WrapLayout;
    column->addLayout(chips);
    for (const char *phrase : suggestions) {
        auto *chip = new Suggestion(phrase);
        connect(chip, &Button::clicked, this, [this, phrase] { applySuggestion(phrase); });
        chips->addWidget(chip);
    }
    column->addWidget(new AppInfoBox("This step is optional. Leave blank to let the AI choose freely."));
    connect(instructions, &TextField::textChanged, this, [this](const QString &text) {
        data.venueInstructions = text.trimmed().isEmpty() ? QString() : text;
        onChanged();
    });
}

QWidget *StepVenueInstructions::firstStop() { return instructions; }

void StepVenueInstructions::applySuggestion(const QString &phrase) {
    instructions->setText(withSuggestion(instructions->text(), phrase));
    instructions->textEdit()->moveCursor(QTextCursor::End);
    instructions->setFocus(); // else the next blank adds it again
}
