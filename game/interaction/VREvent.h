#pragma once

#include <map>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// Where hands, the arc and guns announce what they do, by name, to whoever listens. It ends with its scene,
/// and listeners end with their components.
///
///     VREvent::Listen("Drop", *this, &Holster::OnDrop);     // void OnDrop(const ValueList& values)
///     const Ref<VRInteractableItem> item = VREvent::At<VRInteractableItem>(values, 0);
///
/// "Pickup" and "Drop" carry the item, "TELEPORT" the teleporter and true.
class VREvent : public Component {
public:
    static void Describe(ClassOf<VREvent>&) {}

    /// Made when it is first asked for.
    static VREvent& instance();

    /// The method takes the values, or nothing.
    template <class T, class Method>
    static void Listen(const std::string& name, T& owner, Method method) {
        instance().eventDictionary[name].Add(owner, method);
    }
    template <class T, class Method>
    static void Remove(const std::string& name, T& owner, Method method) {
        if (ObjectEvent* event = Find(name))
            event->Remove(owner, method);
    }
    /// The listeners have run, in the order in which they came, when this returns.
    static void Send(const std::string& name, const ValueList& values);
    /// For who would otherwise gather the values many times a second for nobody.
    static bool IsHeard(const std::string& name) { return Find(name) != nullptr; }

    /// The component among the values; none when something else stands there.
    template <class T>
    static Ref<T> At(const ValueList& values, std::size_t index) {
        return index < values.size() ? Argument<Ref<T>>::From(values[index]) : nullptr;
    }

private:
    using ObjectEvent = Event<const ValueList&>;

    /// Null when nobody ever listened to it.
    static ObjectEvent* Find(const std::string& name);

    static inline Instance<VREvent> eventManager;
    std::map<std::string, ObjectEvent> eventDictionary;
};
