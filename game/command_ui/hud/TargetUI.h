#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// A marker in the world that faces the player and looks equally large from everywhere. It rises above all
/// signs that hang nearer in one line before the eyes. Under the displays on top and under words it hides,
/// and no edge of the window cuts it off.
class TargetUI : public Component {
public:
    static void Describe(ClassOf<TargetUI>& it);

    /// Its scale becomes twice its distance, or `scaleClamp` at most.
    Ref<SceneObject> uiRoot;
    /// Below that, what rises above the player's horizon from afar. Low over a far target, it would seem to
    /// lie on the ground or the walls in between; over one on a hill, it would hide behind the displays on
    /// top. May be none.
    Ref<SceneObject> panel;
    bool hasScaleClamp = false;
    float scaleClamp = 0;
    /// May be none.
    Ref<Text> distanceText;
    /// From so near, in metres, the player needs it: rather than hide under words on top, it sinks below
    /// them.
    float sinksWithin = 0;
    /// In metres above the eyes. With less than its target has, it comes down before that as the player comes
    /// near, and stays in view.
    float highestFromNear = 10;

private:
    /// What a sign covers, as seen from the eyes: shares of the distance, which for small things are angles.
    struct Outline {
        Outline() = default;
        Outline(const SceneObject& panel, Vector3 away);

        float distance = 0;
        Vector3 way;       // level, and 1 long
        float height = 0;  // of its middle
        Vector2 half;      // its size to each side
    };

    void OnLateFrame() override;

    Vector3 PlaceInSky() const;
    void HangUp(Vector3 eyes);
    /// How far it has to, to be clear of all that are nearer.
    float RiseWanted(Vector3 eyes) const;

    /// Before it rises.
    Outline outline;
    float rise = 0, wantedRise = 0;
};
