#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class LocationAutocompleteField;
class KeyedFlow;

class StepCountry : public WizardPage {
public:
    explicit StepCountry(const WizardPageSpec &spec);
    bool validate() override; // what is typed is added first

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    Task<QStringList> search(QString text);
    Task<> addTyped();
    Task<> addTypedAndLeave();
    Task<> add(QString picked);
    void addLocations(const QList<LocationFilter> &added);
    QWidget *makeChip(const QString &name);
    void showLocations();

    struct {
        QString text;
        QStringList offered;
    } latest; // search
    bool isAdding = false;
    LocationAutocompleteField *const field;
    KeyedFlow *const chips;
};
