#pragma once

#include <string>
#include <vector>

#include "engine/input/Key.h"
#include "engine/objects/SceneObject.h"

class Camera;
class VRGunHandler;

/// What a person who plays would know of the game, for the scripted player. Nothing here changes anything.
class Senses {
public:
    /// What the player looks through. Throws when there is nothing.
    static Ref<Camera> View();
    static const Transform& Eyes();
    static Vector3 Feet();
    /// The way the player looks, but level.
    static Quaternion Facing();
    /// What head and hands are tracked on.
    static const Transform& Floor();

    struct Beam {
        Vector3 origin, direction;
    };
    /// A hand points at the world with the barrel of what it holds, at panels with a beam of its own, and
    /// with its arc at the ground.
    enum class Toward { World, Panel, Ground };
    static Beam Pointing(Side side, Toward toward);
    static Side MainSide();
    /// From the hand to what it takes things with.
    static Vector3 GripOf(Side side);
    /// In the main hand; the multitool is none.
    static Ref<VRGunHandler> HeldGun();
    static std::vector<Ref<VRGunHandler>> OwnGuns();

    static Vector3 MiddleOf(const SceneObject& object);
    /// How far it reaches from there, on level ground.
    static float GirthOf(const SceneObject& object);
    /// Nothing solid stands between the eyes and its middle.
    static bool Sees(const SceneObject& object);
    /// The living actors of other sides.
    static std::vector<Ref<SceneObject>> Enemies();
    static bool IsDead(const SceneObject& object);
    /// A text on a panel that is on has these words in it.
    static bool Reads(const std::string& words);
};
