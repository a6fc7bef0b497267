#pragma once
// Prepares the inquiries of a tour in three steps: their template, a press kit, and a last look at how many there are.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tour_setup/presentation/contact_outreach.h"

#include <QWidget>

class TourTemplateEditing;
class Button;
class CheckRow;
class QProgressBar;
class QStackedWidget;
class TextLabel;

// Over the whole window; ready when the user has left it.
Task<> contactVenues(Scope &scope, QWidget *context, QString tourId);

class ContactVenuesWizard : public QWidget {
public:
    ContactVenuesWizard(Scope &scope, const QString &tourId, std::function<void()> close);
    void previousPage(); // from the first one it leaves

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeTemplateStep();
    QWidget *makeEpkStep();
    QWidget *makeSummaryStep();
    QWidget *makeTest();
    void nextPage();
    void turnTo(int page);
    void showPressKit();
    void showCount();
    Task<> resetTemplate();
    Task<> pickPressKit();
    Task<> startSending();

    Scope &scope;
    const std::function<void()> close;
    OutreachPlan plan;
    TourTemplateEditing *const booking;
    qsizetype count = 0; // of those who get an inquiry

    TextLabel *const title;
    QProgressBar *const progress;
    QStackedWidget *const pages;
    Button *const leaving, *const skip, *const back, *const next;
    QWidget *chosen = nullptr; // the press kit's chip
    QWidget *kitMissing = nullptr, *kitThere = nullptr;
    QLayout *kit = nullptr;
    TextLabel *kitTitle = nullptr, *kitHint = nullptr;
    Button *selectKit = nullptr, *start = nullptr;
    class AppInfoBox *ready = nullptr;
    CheckRow *isUnderstood = nullptr;
};
