#pragma once

#include <string>

#include "game/match/modes/panels/SupremacyIconController.h"

class Model;
class ZelvorStructure;

/// Shows whose a gate is, as this player sees it: by the marker above it, by its colour, and by its light.
class GateTeamVisualizer : public Component {
public:
    static void Describe(ClassOf<GateTeamVisualizer>& it);

    /// "A" to "E"; empty beyond.
    static std::string LetterOf(int gate);
    /// Of that gate of the mode that is played.
    static SupremacyIconController::Status StatusOf(int gate);
    /// A moment ago.
    static bool IsAttacked(int gate);

    // ---- Set by the template

    Ref<SupremacyIconController> icon;
    Ref<ZelvorStructure> gate;
    Ref<Model> model;
    /// Off while the gate is dead.
    Ref<SceneObject> light;

    /// Set by the mode.
    int thisGateIndex = 0;

private:
    void OnFrame() override;

    /// Its sign would lie on another gate before which the player stands, and seem to name that one.
    bool IsBehindNearGate(Vector3 eyes) const;
};
