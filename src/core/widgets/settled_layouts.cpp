#include "core/widgets/settled_layouts.h"

#include <QCoreApplication>
#include <QEvent>

void settleLayouts() {
    constexpr int roundsThatSettleAnything = 8; // a round passes over what it has itself caused behind other events
    for (int i = 0; i < roundsThatSettleAnything; ++i)
        QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
}
