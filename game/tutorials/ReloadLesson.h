#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/player/Controls.h"

class ReloadIndicatorController;
class VRGunHandler;

/// Shows who changes magazines by hand how that goes, step by step, until they have done it once. Where
/// aliens can be held, they stand still meanwhile. It always asks for what the gun lacks at this moment, so
/// nobody has to keep to an order, and it ends with whoever puts the gun away or falls.
class ReloadLesson : public Component {
public:
    static void Describe(ClassOf<ReloadLesson>&);

    /// A template: it leads the free hand to where it is needed.
    Ref<ReloadIndicatorController> reloadIndicatorPrefab;

    static constexpr int Few = 5;

    struct Demand {
        Controls::Deed deed = Controls::Deed::None;
        /// A key; empty when the gun is ready.
        std::string text = {};
        /// For the free hand; none for a button.
        Ref<SceneObject> place = {};
    };
    /// What the gun lacks. With so few shots it wants a new magazine.
    static Demand Next(const VRGunHandler& gun, int few = Few);
    /// Until `Rest`.
    void Ask(const Demand& demand);
    void Rest();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    /// After a kill there is time, but only who will soon have to reload wants to hear of it.
    void TeachInTime();
    void Begin(VRGunHandler& gun);
    Routine Teach(Ref<VRGunHandler> gun);

    RoutineHandle lesson;
    Ref<ReloadIndicatorController> indicator;
};
