#pragma once

#include <string>
#include <vector>

#include "engine/input/Key.h"
#include "engine/objects/SceneObject.h"

class Camera;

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

    /// What points from that hand: the barrel of what it holds, its beam, or else the hand.
    static const Transform& Pointing(Side side);
    static Side MainSide();

    static Vector3 MiddleOf(const SceneObject& object);
    /// Nothing solid stands between the eyes and its middle.
    static bool Sees(const SceneObject& object);
    /// The living actors of other sides.
    static std::vector<Ref<SceneObject>> Enemies();
    static bool IsDead(const SceneObject& object);
    /// A text on a panel that is on has these words in it.
    static bool Reads(const std::string& words);
};
