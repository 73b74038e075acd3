#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/physics/Contact.h"

class Simulation;

/// Remembers who touches whom, and tells the components that listen.
class Contacts {
public:
    /// After a physics step.
    void Update(const Simulation& simulation);
    /// Whatever touches this one parts from it.
    void Part(const Collider& collider);
    /// Whether one of the object's components listens to contacts now.
    bool HasListener(const SceneObject& object);

private:
    struct Touch {
        bool isTrigger = false;
        /// When they last touched.
        unsigned step = 0;
        std::array<Collider*, 2> colliders{};
        std::array<Ref<SceneObject>, 2> owners;
        /// Who heard of the beginning will hear of the end.
        std::array<std::vector<Ref<Component>>, 2> told;
        // Of this step.
        std::vector<ContactPoint> points;
        Vector3 impulse;
    };
    /// The numbers of two colliders, and whether it is a matter of triggers.
    using Key = std::tuple<std::uint64_t, std::uint64_t, bool>;

    void EndWhere(const std::function<bool(const Touch&)>& isOver);
    void TellOfTouch(Key key, std::size_t side);
    static void TellOfEnd(const Touch& touch);
    static Contact SeenFrom(const Touch& touch, std::size_t side);

    std::map<Key, Touch> touches;
    /// Those of each object that was asked about, by its number, whether they are on or off. They hold as
    /// long as no other listener has been made.
    std::unordered_map<std::uint64_t, std::vector<Ref<Component>>> listeners;
    unsigned listenersMade = 0;
};
