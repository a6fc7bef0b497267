#pragma once
// The venues of a tour: the search for them, and all that it found. Its sections are built when it is first shown.
#include "core/state/scope.h"
#include "features/shared/widgets/expandable_section.h"

class VenuesView : public QWidget {
public:
    VenuesView(Scope &scope, QString tourId, QWidget *parent = nullptr);
    QWidget *openFound(); // where the user finds venues to choose from; none until the view was shown

protected:
    void showEvent(QShowEvent *event) override;

private:
    QWidget *makeResults();

    Scope &scope;
    const QString tourId;
    ExpandableSectionController finder, results;
    QWidget *found = nullptr;
};
