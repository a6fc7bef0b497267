#pragma once
// Hands out the plan of a tour as a PDF, with its map: shared, saved or printed.
#include "features/tour_overview/widgets/tour_picture.h"

#include <QWidget>

class Button;

class PlanActions : public QWidget {
public:
    PlanActions(Scope &scope, const QString &tourId);

private:
    enum class Way { Share, Save, Print };
    Task<> handOut(Way way);
    Task<> begin(Way way);
    void setBusyWith(std::optional<Way> way);

    Scope &scope;
    const QString tourId;
    Button *const share, *const save, *const print;
    TourPicture picture;
};
