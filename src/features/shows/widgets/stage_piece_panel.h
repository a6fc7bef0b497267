#pragma once
// Names, links, turns and removes the piece that is chosen on the stage.
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shows/domain/stage_plot.h"
#include "features/shows/widgets/change_show.h"
#include "features/tours/domain/show_schedule.h"

class IconButton;
class StageCanvas;
class TourTextField;

class StagePiecePanel : public QWidget {
public:
    StagePiecePanel(Scope &scope, const ShowPlace &show, StageCanvas *stage);
    void tell(const ShowSchedule &show);
    void beginName();

private:
    void showPiece();
    void link(qint64 channel);

    Scope &scope;
    const ShowPlace place;
    StageCanvas *const stage;
    ShowSchedule latest;
    QString shownId;
    TextLabel *const hint;
    QWidget *const controls;
    TourTextField *name = nullptr;
    CustomDropdown<qint64> *const channel; // 0: none
};
