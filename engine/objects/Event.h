#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/classes/Invoke.h"
#include "engine/classes/Types.h"
#include "engine/objects/BoundCall.h"
#include "engine/objects/Contain.h"

/// A list of listeners that run at once when the event is raised, in the order in which they were added;
/// those that content binds come first. The same one may be added twice and then runs twice. Listeners may
/// come and go while the event is raised: new ones wait for the next time, removed ones don't run any more.
/// Those of destroyed components drop out by themselves.
template <class... A>
class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    /// A method of a component, with the event's arguments or without any.
    template <class T, class Owner, class R, class... Taken>
    void Add(T& owner, R (Owner::*method)(Taken...)) {
        Add(owner, MethodKey::Of(method), [&owner, method]([[maybe_unused]] A... arguments) {
            if constexpr (sizeof...(Taken) == 0)
                Invoke(owner, method);
            else
                Invoke(owner, method, arguments...);
        });
    }
    /// Any other piece of code; it ends with its owner.
    void Add(Referable& owner, std::function<void(A...)> call) { Add(owner, MethodKey(), std::move(call)); }

    /// Code that is no component's, such as a test's. It stays as long as the event.
    void Listen(std::function<void(A...)> call) {
        listeners.push_back(std::make_unique<Listener>(Listener{{}, {}, std::move(call), true}));
    }

    /// Takes the method off once; nothing happens if it isn't there.
    template <class T, class Owner, class R, class... Taken>
    void Remove(T& owner, R (Owner::*method)(Taken...)) {
        for (const auto& listener : listeners)
            if (listener->Runs() && listener->owner.Get() == &owner && listener->key == MethodKey::Of(method)) {
                listener->isRemoved = true;
                break;
            }
        DropRemoved();
    }
    /// All that code has added; what content binds stays.
    void RemoveAll() {
        for (const auto& listener : listeners)
            listener->isRemoved = true;
        DropRemoved();
    }

    void Raise(A... arguments) {
        ++raising;
        RaiseBound(arguments...);
        const std::size_t count = listeners.size();
        for (std::size_t i = 0; i < count; ++i) {
            Listener& listener = *listeners[i];
            if (!listener.Runs())
                continue;
            if (listener.isFree)
                Contain("listening to an event", [&] { listener.call(arguments...); });
            else
                Contain(*listener.owner, "listening to an event", [&] { listener.call(arguments...); });
        }
        --raising;
        DropRemoved();
    }

private:
    friend struct TypeFor<Event>;

    struct Listener {
        Ref<Referable> owner;
        MethodKey key;
        std::function<void(A...)> call;
        bool isFree = false;
        /// It may be running right now, so it goes only when the event is done.
        bool isRemoved = false;

        bool Runs() const { return !isRemoved && (owner || isFree); }
    };

    static constexpr bool IsBindable = (std::constructible_from<Value, A> && ...);

    void Add(Referable& owner, const MethodKey& key, std::function<void(A...)> call) {
        listeners.push_back(std::make_unique<Listener>(Listener{owner, key, std::move(call)}));
    }

    void RaiseBound([[maybe_unused]] A... arguments) {
        if constexpr (IsBindable) {
            if (bound.empty())
                return;
            const ValueList passed{Value(arguments)...};
            for (std::size_t i = 0; i < bound.size(); ++i)
                if (const Ref<Referable> target = bound[i].Target())
                    Contain(*target, "listening to an event", [&] { bound[i].Call(passed); });
        }
    }

    void DropRemoved() {
        if (raising == 0)
            std::erase_if(listeners, [](const auto& entry) { return !entry->Runs(); });
    }

    std::vector<BoundCall> bound;
    std::vector<std::unique_ptr<Listener>> listeners;
    int raising = 0;
};

/// Content gives the bound listeners of an event as a list. Copies keep these and none that code has added.
template <class... A>
struct TypeFor<Event<A...>> : ReferenceType {
    std::string Name() const override { return "event"; }
    void Read(void* value, const Json& json, Reader& reader) const override {
        const ValueList passed{Value(std::remove_cvref_t<A>())...};
        static_cast<Event<A...>*>(value)->bound = ReadBoundCalls(json, reader, passed);
    }
    void Copy(void* to, const void* from) const override {
        auto& bound = static_cast<Event<A...>*>(to)->bound;
        bound = static_cast<const Event<A...>*>(from)->bound;
        for (BoundCall& call : bound)
            call.FollowCopy();
    }
};
