#include "core/state/notifier.h"

#include "core/state/state_graph.h"

NotifierBase::NotifierBase(Ref &ref) : scope(ref.scope), node(ref.node) {}

void NotifierBase::publish(Held state) {
    if (replaced)
        lastState = std::move(state);
    else
        scope.graph->publish(node, std::move(state));
}

const Held &NotifierBase::published() const { return replaced ? lastState : node.value; }

void deleteNotifierLater(NotifierBase *notifier) { notifier->deleteLater(); }
