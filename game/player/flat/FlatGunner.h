#pragma once

#include "engine/objects/SceneObject.h"

class GunHandles;
class ZelvorPlayerController;

/// The grip key at a mounted gun and aboard a vehicle: it takes both handles or lets go of them, and held it
/// gets off. On the handles the hands go where the gun points at what the crosshair covers. It belongs beside
/// the `FPSController`.
class FlatGunner : public Component {
public:
    static void Describe(ClassOf<FlatGunner>& it);

    /// The key is this one's just now.
    bool HasGripKey() const;
    /// The key of a text that says what it would do; may be empty.
    std::string Prompt() const;

private:
    void OnCreated() override;
    void OnFrame() override;

    Ref<GunHandles> InReach() const;
    void FollowKey();
    void Take(GunHandles& gun);
    void LetGo();
    void Aim() const;

    Ref<ZelvorPlayerController> rig;
    Ref<GunHandles> manned;
    /// Those of a vehicle, while its driver looks at a menu or does what was chosen there.
    Ref<GunHandles> laidAside;
    /// Of a press that began aboard; below 0 without one.
    float heldSeconds = -1;
};
