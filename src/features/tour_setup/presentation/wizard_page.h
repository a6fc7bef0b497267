#pragma once
// A page of the tour setup wizard. It shows the answers as they are, writes each as the user gives it, and tells so.
#include "core/state/scope.h"
#include "features/tour_setup/domain/wizard_tour_data.h"

#include <QBoxLayout>
#include <QWidget>

#include <functional>

struct WizardPageSpec {
    Scope &scope;
    WizardTourData &data;
    std::function<void()> onChanged; // an answer, or the controls of the page
    std::function<void()> onNext;    // the page is done
};

class WizardPage : public QWidget {
public:
    WizardPage(const WizardPageSpec &spec, const QString &purpose);
    virtual bool validate() { return true; } // tells at its fields what has to be mended first

    virtual QWidget *firstStop(); // where the user begins; none when he may as well go on

protected:
    void requireConnection() const; // throws offline, where a search would wait for it

    Scope &scope;
    WizardTourData &data;
    const std::function<void()> onChanged, onNext;
    QVBoxLayout *const column; // begins with the purpose
};
