#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class VRInteractableItem;

/// Tells a player at a flat screen how the weapon is worked that has just been taken, where there is more to
/// that than firing and reloading.
class WeaponHints : public Component {
public:
    static void Describe(ClassOf<WeaponHints>& it);

    struct Hint {
        /// Ids of the catalogue.
        std::vector<std::string> weapons;
        /// What has to be researched first; -1 is nothing.
        int research = -1;
        Ref<SceneObject> shown;

        static void Describe(ClassOf<Hint>& it);
    };
    std::vector<Hint> hints;
    /// They stand on it, and it is hidden while there is none to show.
    Ref<SceneObject> strip;

private:
    void OnLateFrame() override;
    /// Empty while the player isn't fighting on foot, and once the hints have been read.
    std::string WeaponToExplain();

    Ref<VRInteractableItem> lastHeld;
    /// In game time.
    double takenAt = 0;
};
