#pragma once
// The media outlets of a tour's press campaign, with search and filters. "Email All" writes to those that weren't yet.
#include "core/state/scope.h"
#include "features/promotion/domain/media_campaign.h"

#include <QWidget>

class Button;
class EmptyState;
class OutletList;
class TextLabel;
class WorkspaceFilters;

class CampaignSection : public QWidget {
public:
    CampaignSection(Scope &scope, const QString &tourId);

private:
    QLayout *makeHeading();
    void showTour(Shared<Tour> tour);
    void showOutlets();
    void arrange();

    Scope &scope;
    const QString tourId;
    Shared<Tour> tour;
    CampaignFigures figures;
    QString filter = "all", sought;
    bool isEmpty = true; // nothing passes search and filter

    Button *mailAll, *lookUp;
    WorkspaceFilters *const filters;
    EmptyState *const absence;
    TextLabel *const noMatch;
    OutletList *const list;
};
