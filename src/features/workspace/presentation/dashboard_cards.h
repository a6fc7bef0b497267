#pragma once
// The cards of the dashboard, each of which leads somewhere.
#include "core/widgets/card.h"
#include "core/widgets/tile_layout.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/workspace/domain/dashboard.h"

#include <QMultiHash>

class IconLabel;
class Pill;
class TextLabel;

class DashboardCard : public Card {
public:
    AppTapArea *const area;

protected:
    explicit DashboardCard(QWidget *content);
    void setStatusColor(const QColor &color);
    virtual void colorStatus(const QColor &word) = 0; // anew in each theme
    void changeEvent(QEvent *event) override;

    QColor statusColor;
};

class TourCard : public DashboardCard {
public:
    TourCard();
    void show(const DashboardTour &tour);

protected:
    void colorStatus(const QColor &word) override;
    void paintEvent(QPaintEvent *event) override;

private:
    explicit TourCard(QWidget *content);

    TextLabel *name, *artist, *dates;
    QWidget *artistRow;
    Pill *status, *shows, *venues;
};

class PaperCard : public DashboardCard {
public:
    PaperCard();
    void show(const DashboardPaper &paper);

protected:
    void colorStatus(const QColor &word) override;

private:
    explicit PaperCard(QWidget *content);

    TextLabel *title;
    class ContextLine *tour, *venue;
    IconLabel *statusIcon;
    TextLabel *status;
};

// Cards side by side. A card stays as long as what it shows is there.
template<class C, class Record> class CardGrid : public QWidget {
public:
    explicit CardGrid(std::function<void(const Record &)> open)
        : open(std::move(open)),
          grid(new TileLayout(this,
                              {.minimumWidth = 290, .spacing = 16, .runSpacing = 16, .breakpoints = {600, 900}})) {}

    void show(const QList<Record> &records) {
        QMultiHash<QString, C *> before = std::exchange(cards, {});
        while (QLayoutItem *item = grid->takeAt(0)) delete item;
        for (const Record &record : records) {
            C *card = before.take(record.id);
            if (!card) card = new C;
            card->show(record);
            card->area->disconnect(this);
            connect(card->area, &AppTapArea::clicked, this, [this, record] { open(record); });
            grid->addWidget(card);
            cards.insert(record.id, card);
        }
        for (C *card : std::as_const(before)) card->deleteLater();
    }

    // The Tab key goes through the cards after it has left "before"; answers where it leaves them.
    QWidget *followInTabOrder(QWidget *before) {
        for (int i = 0; i < grid->count(); ++i) {
            QWidget *next = static_cast<C *>(grid->itemAt(i)->widget())->area;
            setTabOrder(before, next);
            before = next;
        }
        return before;
    }

private:
    const std::function<void(const Record &)> open;
    TileLayout *const grid;
    QMultiHash<QString, C *> cards;
};
