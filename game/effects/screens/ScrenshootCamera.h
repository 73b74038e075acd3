#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// On a hand: while the setting allows it, each press of its stick saves a picture of twice the window's size
/// in the player's folder.
class ScrenshootCamera : public Component {
public:
    static void Describe(ClassOf<ScrenshootCamera>& it);

    Sound clickSound;

private:
    void OnFrame() override;
    void Shoot() const;

    bool shootEnabled = true;
};
