#include "features/artists/presentation/artist_row.h"

#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/text_label.h"
#include "core/widgets/web_picture.h"
#include "features/artists/domain/artist_roster.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QBoxLayout>

class ArtistAvatar : public QWidget {
public:
    explicit ArtistAvatar(Scope &scope) : picture(scope, this) { setFixedSize(40, 40); }
    void show(const Artist &artist) {
        initial = initialOf(artist);
        picture.setAddress(artist.imageUrl.value_or(QString()));
        update();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        if (picture.isThere()) return picture.paint(painter, rect(), width() / 2.0);
        const AppTheme &theme = AppTheme::current();
        paintBox(painter, rect(), {.fill = withOpacity(theme.primary, 0.15), .radius = width() / 2.0});
        paintText(painter, rect(), initial, {.size = 16, .weight = 700, .color = theme.selectedTab});
    }

private:
    WebPicture picture;
    QString initial;
};

ArtistRow::ArtistRow(Scope &scope, const QList<ArtistAction> &actions, std::function<void(Artist)> onTap)
    : avatar(new ArtistAvatar(scope)),
      name(new TextLabel({}, {.weight = 600, .size = 15, .maxLines = 1})),
      genreChip(new Card({.background = &AppTheme::inputFill, .border = std::nullopt, .radius = Radius::small})),
      genre(new TextLabel({}, {.role = TextRole::labelMedium, .maxLines = 1})) {
    auto *inChip = new QHBoxLayout(genreChip);
    inChip->setContentsMargins(6, 2, 6, 2);
    inChip->addWidget(genre);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(Space::xs);
    texts->addWidget(name);
    texts->addWidget(genreChip, 0, Qt::AlignLeft);

    auto *content = new QWidget;
    content->setMinimumHeight(64);
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::s, Space::s, 0, Space::s);
    row->addWidget(avatar);
    row->addSpacing(Space::m);
    row->addLayout(texts, 1);
    row->setAlignment(texts, Qt::AlignVCenter);
    for (const ArtistAction &action : actions) {
        auto *button = new IconButton(action.icon, action.toolTip, {.foreground = action.color, .iconSize = 20});
        connect(button, &Button::clicked, this, [this, run = action.run] { run(*artist); });
        row->addWidget(button);
    }

    auto *column = new QVBoxLayout(this);
    if (!onTap) {
        column->addWidget(content);
        return;
    }
    auto *area = new AppTapArea(content, {.borderRadius = Radius::medium, .reachedByKeyboard = false});
    connect(area, &AppTapArea::clicked, this, [this, onTap] { onTap(*artist); });
    column->addWidget(area);
}

void ArtistRow::setRecord(const Shared<Artist> &record) {
    artist = record;
    const QString style = artist->genre.value_or(QString()).trimmed();
    avatar->show(*artist);
    name->setText(artist->name);
    genre->setText(style);
    genreChip->setVisible(!style.isEmpty());
}
