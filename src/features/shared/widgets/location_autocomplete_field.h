#pragma once
// A text field for a place that offers place names under it while the user types.
//     auto *address = new LocationAutocompleteField(scope, {.label = "Address"});
#include "core/widgets/text_field.h"
#include "features/shared/application/location_lookup.h"

class QListWidget;
class Scope;

class LocationAutocompleteField : public TextField {
    Q_OBJECT
public:
    LocationAutocompleteField(Scope &scope, TextFieldSpec spec, QWidget *parent = nullptr);
    LocationAutocompleteField(LocationLookup::Search search, std::shared_ptr<Clock> clock, TextFieldSpec spec,
                              QWidget *parent = nullptr);

    void setReadOnly(bool on) override;
    Q_SIGNAL void placeChosen(const QString &place);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void showResult();
    void choose(const QString &place);
    bool steer(int key); // the list with the keyboard; answers whether the key was for it

    LocationLookup lookup;
    QWidget *const progress;
    TextLabel *const failure;
    QListWidget *const list;
    QWidget *const panel; // holds the list
};
