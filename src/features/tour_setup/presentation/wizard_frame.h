#pragma once
// What a wizard has around its pages: above them the way out, its title and how far it is, below them the way on.
class QProgressBar;
class QWidget;

struct WizardFrame {
    QWidget *leaving, *title, *skipping;
    QProgressBar *progress;
    QWidget *pages;
    QWidget *back, *next;
    int pageWidth;
};
void arrangeWizard(QWidget *wizard, const WizardFrame &parts);
