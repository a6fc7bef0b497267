#pragma once
// A Scope holds the application's live state: what providers say is made in it at its first use.
//
// Equal values are not announced. A value computed from several others is computed once for each change and never from
// a mixture of old and new. A listener may write, and may delete itself or others. What a maker throws reaches whoever
// reads; what a listener throws is logged. Providers that need each other in a circle throw std::logic_error.
#include "core/state/async_value.h"
#include "core/state/notifier.h"
#include "core/state/provider.h"

#include <functional>

class StateGraph;

class Scope {
public:
    Scope();
    ~Scope(); // what was made last goes first
    Scope(const Scope &) = delete;
    Scope &operator=(const Scope &) = delete;

    template<class P> P::Value read(const P &provider) { return valueIn<P>(value(find(provider))); }
    template<class P> P::Notifier &notifier(const P &provider) {
        return static_cast<P::Notifier &>(notifierOf(find(provider)));
    }
    template<class P>
        requires(P::writable)
    void write(const P &provider, P::Value value) {
        assign(find(provider), hold<P>(std::move(value)));
    }

    // Several changes that belong together: they are announced when all are made, so that nobody sees a part of them.
    void together(const std::function<void()> &changes);

    // Calls f(value) now, and again once per turn of the event loop in which the value changed. For widgets.
    template<class P, class F> void watch(const P &provider, QObject *context, F f) {
        addWatcher(find(provider), context, [f = std::move(f)](const Held &is) mutable { f(valueIn<P>(is)); });
    }
    // Calls f(was, is) at each change in turn, also at one that is taken back at once. For notifiers.
    template<class P, class F> void listen(const P &provider, QObject *context, F f) {
        addListener(find(provider), context, [f = std::move(f)](const Held &was, const Held &is) mutable {
            f(valueIn<P>(was), valueIn<P>(is));
        });
    }

    // Made anew: at once when somebody follows it, else at its next use.
    template<class P> void invalidate(const P &provider) { remake(find(provider)); }

    // Puts a value in place of what the provider would make, for as long as the scope lives. A notifier is still made,
    // but it begins with this state and its started() is not called.
    template<class P> void provide(const P &provider, P::Value value) {
        replace(find(provider), hold<P>(std::move(value)));
    }

private:
    friend class NotifierBase;
    friend class Ref;

    template<class P> static const P::Value &valueIn(const Held &held) {
        return *static_cast<const P::Value *>(held.get());
    }
    template<class P> static Held hold(P::Value value) {
        return std::make_shared<const typename P::Value>(std::move(value));
    }

    StateNode &find(const Provider &provider) { return find(provider, {}); }
    StateNode &find(const FamilyMember &member) { return find(member.provider, member.key); }
    StateNode &find(const Provider &provider, const QString &key);
    Held value(StateNode &node);
    NotifierBase &notifierOf(StateNode &node);
    void assign(StateNode &node, Held value);
    void replace(StateNode &node, Held value);
    void remake(StateNode &node);
    void addWatcher(StateNode &node, QObject *context, std::function<void(const Held &)> call);
    void addListener(StateNode &node, QObject *context, std::function<void(const Held &, const Held &)> call);

    const std::unique_ptr<StateGraph> graph;
};

// The scope as seen by what is being made. What is watched here makes it anew when it changes.
class Ref {
public:
    template<class P> P::Value watch(const P &provider) { return Scope::valueIn<P>(dependOn(scope.find(provider))); }
    template<class P> P::Value read(const P &provider) const { return scope.read(provider); }
    template<class P> P::Notifier &notifier(const P &provider) const { return scope.notifier(provider); }
    Scope &scope;

private:
    friend class NotifierBase;
    friend class StateGraph;
    Ref(Scope &scope, StateNode &node) : scope(scope), node(node) {}
    Held dependOn(StateNode &source);
    StateNode &node;
};
