#pragma once
#include "features/tour_setup/domain/wizard_steps.h"
#include "features/tour_setup/presentation/wizard_page.h"

class QSlider;
class TextLabel;

class StepPacing : public WizardPage {
public:
    explicit StepPacing(const WizardPageSpec &spec);

private:
    QSlider *addSlider(TextLabel *caption, int least, int most, TextLabel *explanation);
    TourPace pace() const { return {data.consecutiveNights, data.restDays}; }
    void setPace(const TourPace &pace);
    void showPace();

    const int tourDays;
    int chosenRestDays;
    TextLabel *const nightsCaption, *const nightsExplanation, *const restCaption;
    QSlider *const nights, *const restDays;
};
