#pragma once

#include "engine/objects/SceneObject.h"

class Bar;
class Button;
class Drawn;
class Group;
class Text;
class WeaponStation;

/// Shows the gunner how the `WeaponStation` above it stands. Each of its parts may be missing.
class StationDisplay : public Component {
public:
    static void Describe(ClassOf<StationDisplay>& it);

    /// Gauges that fill as their barrel cools, or show the Vulcan's magazine.
    Ref<Drawn> leftSlider, rightSlider;
    Ref<Bar> radialBar;
    Ref<Text> leftBulletsText;
    /// One for each kind of weapon, in their order.
    std::vector<Ref<SceneObject>> ammoUIs;
    std::vector<Ref<Button>> weaponsUIButtons;
    /// Holds those buttons. If set, it is shown only to players who have the tech "Vehicle Arsenal".
    Ref<SceneObject> arsenal;
    /// Nothing on it can be pressed by passengers, nor while the triggers are meant for the gun.
    Ref<Group> controls;

private:
    void OnEnabled() override;
    void OnLateFrame() override;

    void Choose(int weapon);

    Ref<WeaponStation> station;
};
