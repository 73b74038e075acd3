#pragma once

#include "engine/objects/SceneObject.h"

class Bar;
class Text;

/// Names what the actor above it is, and shows its health.
class GuardedSign : public Component {
public:
    static void Describe(ClassOf<GuardedSign>& it);

    Ref<Text> name;
    Ref<Bar> health;

private:
    void OnLateFrame() override;
};

/// Hangs such a sign over each thing that the match is lost with, unless that has a sign already.
class GuardedSigns : public Component {
public:
    static void Describe(ClassOf<GuardedSigns>& it);

    /// A template.
    Ref<SceneObject> sign;

private:
    void OnFirstFrame() override;
    void HangUp();
};
