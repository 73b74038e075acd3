#pragma once

#include <utility>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/InventoryMap.h"

class ZelvorPlayerController;

/// The keys that ask the rig for something: weapons, reloading, menus, the view from above, the microphone.
/// It belongs beside the `FPSController`.
class FlatKeys : public Component {
public:
    static void Describe(ClassOf<FlatKeys>& it);

    /// Whether a match that is played alone pauses when its player turns to another window.
    inline static PerGame<bool> pausesUnattended;

    /// Each draws what hangs there.
    static constexpr std::pair<char, SlotPositions> weaponKeys[] = {
        {'1', SlotPositions::Special},     {'2', SlotPositions::Back},       {'3', SlotPositions::RightTop},
        {'4', SlotPositions::RightBottom}, {'5', SlotPositions::LeftBottom}, {'6', SlotPositions::LeftTop}};

private:
    void OnCreated() override;
    void OnFrame() override;

    Routine TakePicture();
    void Talk() const;
    void ChooseWeapon() const;
    void ReloadWeapon() const;
    /// For who has no body yet: before the panels again, wherever they have strolled.
    void ComeBack() const;
    void Escape() const;
    void MindOtherWindows();

    Ref<ZelvorPlayerController> rig;
    // Where the scene has put it.
    Vector3 home;
    Quaternion homeRotation;
    bool hadFocus = false;
};
