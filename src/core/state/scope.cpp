#include "core/state/scope.h"

#include "core/state/state_graph.h"

Scope::Scope() : graph(std::make_unique<StateGraph>(*this)) {}
Scope::~Scope() { graph->end(); }

StateNode &Scope::find(const Provider &provider, const QString &key) { return graph->find(provider, key); }

Held Scope::value(StateNode &node) {
    graph->update(node);
    return graph->current(node);
}

NotifierBase &Scope::notifierOf(StateNode &node) {
    value(node);
    if (!node.notifier) throw std::logic_error("a notifier is needed before its constructor is done");
    return *node.notifier;
}

void Scope::assign(StateNode &node, Held value) {
    graph->update(node);
    graph->publish(node, std::move(value));
}

void Scope::together(const std::function<void()> &changes) { graph->together(changes); }
void Scope::replace(StateNode &node, Held value) { graph->replace(node, std::move(value)); }
void Scope::remake(StateNode &node) { graph->remake(node); }

void Scope::addWatcher(StateNode &node, QObject *context, std::function<void(const Held &)> call) {
    graph->addWatcher(node, context, std::move(call));
}

void Scope::addListener(StateNode &node, QObject *context, std::function<void(const Held &, const Held &)> call) {
    graph->addListener(node, context, std::move(call));
}

Held Ref::dependOn(StateNode &source) { return scope.graph->dependOn(node, source); }
