#pragma once
// One artist in the roster.
#include "core/state/scope.h"
#include "core/theme/icons.h"
#include "core/values/records.h"
#include "features/artists/domain/artist.h"

#include <QWidget>

class ArtistAvatar;
class TextLabel;

struct ArtistAction {
    AppIcon icon;
    QString toolTip;
    ThemeColor color;
    std::function<void(Artist)> run;
};

class ArtistRow : public QWidget {
public:
    // A click on the row itself does what onTap says, if anything.
    ArtistRow(Scope &scope, const QList<ArtistAction> &actions, std::function<void(Artist)> onTap = {});
    void setRecord(const Shared<Artist> &artist);

private:
    Shared<Artist> artist;
    ArtistAvatar *const avatar;
    TextLabel *const name;
    QWidget *const genreChip;
    TextLabel *const genre;
};
