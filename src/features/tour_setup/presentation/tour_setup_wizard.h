#pragma once
// The pages on which a new tour is described, one after the other.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tour_setup/domain/wizard_steps.h"

#include <QMap>
#include <QWidget>

#include <functional>

class Button;
class QProgressBar;
class QStackedWidget;
class TextLabel;
class WizardPage;

class TourSetupWizard : public QWidget {
public:
    // close: takes the tour, or none when the user leaves.
    TourSetupWizard(Scope &scope, std::function<void(Shared<Tour>)> close, QWidget *parent = nullptr);
    bool holdsInput() const { return data != untouched; }
    Json draft() const;             // the answers and the page
    void resume(const Json &draft); // null: from the beginning

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    WizardPage *makePage(WizardStep step);
    WizardPage *pageOf(WizardStep step);
    void answerChanged();
    void refresh();
    void setBusy(bool on);
    void complain(const QString &problem);
    void forgive();

    void turnTo(WizardStep step);
    void focusPage();
    Task<> nextPage();
    void prevPage();
    Task<bool> mayLeavePage(); // forward
    Task<bool> isNameFree();
    Task<bool> learnCapacityWish();
    Task<bool> learnVenueTypeWish();
    Task<> startGeneration();
    Task<> skip();
    Task<> createTour();
    Task<> leave();

    Scope &scope;
    const std::function<void(Shared<Tour>)> close;
    WizardTourData data, untouched;
    WizardStep step = WizardStep::NameAndArtist;
    bool isCapacityAnswered = false, isVenueTypeAnswered = false, isComplaining = false;

    TextLabel *const title;
    QProgressBar *const progress;
    QStackedWidget *const views;
    Button *const leaving, *const skipping, *const back, *const next;
    QMap<WizardStep, WizardPage *> pages; // as far as they were shown
};
