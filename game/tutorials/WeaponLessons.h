#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

class VRInteractableItem;

/// Tells once what each weapon can do beside firing and reloading: one thing at a time, with the control for
/// it on the gear in use. It keeps silent while another hint is to be read; but what the trigger does
/// can't wait, and then stands where `ControlHint` shows controls.
class WeaponLessons : public Component {
public:
    static void Describe(ClassOf<WeaponLessons>& it);

    enum class Gear { Any, Screen, Headset };

    struct Lesson {
        /// Ids of the catalogue.
        std::vector<std::string> weapons;
        Gear gear = Gear::Any;
        /// What has to be researched first; -1 is nothing.
        int research = -1;
        Controls::Deed deed = Controls::Deed::None;
        /// The key of its text.
        std::string text;

        static void Describe(ClassOf<Lesson>& it);
    };
    /// In the order in which they are given.
    std::vector<Lesson> lessons;
    /// With a "Key" and a "Job". Whatever is shown beside it goes first.
    Ref<SceneObject> line;
    /// These go first too.
    std::vector<Ref<SceneObject>> otherHints;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// Empty while the player isn't fighting on foot.
    std::string WeaponInUse();
    /// None when all is said.
    const Lesson* NextFor(const std::string& weapon) const;
    bool IsOtherHintShown() const;
    void Show(const Lesson& lesson);

    /// What has been said, as `Lesson::text` after the weapon; kept in the preferences.
    std::vector<std::string> said;
    const Lesson* shown = nullptr;
    float secondsShown = 0;
    /// Where `ControlHint` has it.
    bool wasApart = false;
    Ref<VRInteractableItem> lastHeld;
};
