#pragma once
// A venue's score in a round badge; what it means is told while the pointer rests on it.
#include "core/widgets/card.h"
#include "features/venues/domain/score_band.h"

class InlineVenueScoreBadge : public Card {
public:
    explicit InlineVenueScoreBadge(double score, QWidget *parent = nullptr);
    ~InlineVenueScoreBadge() override;

    void setScore(double score); // what lies outside of 0 to 100 is shown as the nearest of them
    QSize sizeHint() const override { return {scaled(44), scaled(44)}; }

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void castGlow();
    void paintNumber(QPainter &painter) const;
    QWidget *makeExplanation() const;

    double score = 0;
    bool isHovered = false;
    QPointer<QWidget> explanation;
};
