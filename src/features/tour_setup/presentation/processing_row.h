#pragma once
// One step of a tour's generation: how it stands, for how long it has been going on, and what it said last.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/background_tour_state.h"

#include <QWidget>

class IconLabel;
class Spinner;
class TextLabel;

class ProcessingRow : public QWidget {
public:
    explicit ProcessingRow(Scope &scope, QWidget *parent = nullptr);
    void setStep(const ProcessingStep &step);

private:
    void showTime();
    Task<> countSeconds();

    Scope &scope;
    ProcessingStep step;
    IconLabel *icon = nullptr; // in place of the spinner, unless the step is going on
    Spinner *const spinner;
    TextLabel *const title, *const time, *const message;
    bool isCounting = false;
};
