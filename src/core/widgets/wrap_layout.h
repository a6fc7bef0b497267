#pragma once
// A row that goes on in the next one when it is full.
#include "core/widgets/flow_layout.h"

class WrapLayout : public FlowLayout {
public:
    explicit WrapLayout(QWidget *parent = nullptr, QSize spacing = {8, 8}, Qt::Alignment alignment = Qt::AlignLeft);
    Qt::Orientations expandingDirections() const override { return {}; }
    QSize sizeHint() const override;

protected:
    int place(const QRect &box, bool move) const override;

private:
    const QSize gap;
    const Qt::Alignment alignment;
};
