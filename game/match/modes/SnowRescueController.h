#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class GameControllerProtect;
class LandedDropship;
class SoundSource;

/// Makes a plain Protect a rescue, beside the hub. The players arrive by ship. In the last stage the first
/// wave goes for the base, and each further one for the next group that waits at its ship, which leaves when
/// that wave is beaten. Losing a group loses the match.
///
/// All of it follows from the stage and the wave, which every peer knows, so it sends nothing.
class SnowRescueController : public Component {
public:
    static void Describe(ClassOf<SnowRescueController>& it);

    // ---- Set by the scene; any may be left out

    /// The hub's `lowerHeightLimit`, by stage.
    std::vector<float> lowerHeightLimits;
    /// By stage, and all further ones for the last: each goes with its stage's first wave.
    std::vector<Ref<SceneObject>> baseBeacons;
    /// That of the arrival. It goes once the waves have begun and this player has left it.
    Ref<LandedDropship> dropship;
    Ref<SoundSource> wind;
    /// Scenery that goes with the first wave of that stage.
    std::vector<Ref<SceneObject>> hideOnStage0, hideOnStage1, hideOnStage2, hideOnStage3;
    /// Actors, and the ship of each.
    std::vector<Ref<SceneObject>> stage4Targets;
    std::vector<Ref<LandedDropship>> stage4Dropships;
    /// A template: what a group leaves behind where it has waited.
    Ref<SceneObject> leftShelter;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void OpenDropShipDoor();
    void PlayWind();
    void OnStageEnded();
    void EnterStage(int stage);
    void HideScenery(int stage) const;
    void FollowArrival();
    void FollowRescue();
    void SendDropShipBackToSpace(int index, bool isSeen) const;

    Ref<GameControllerProtect> protect;
    int enteredStage = -1, foughtStage = -1;
    /// Of the last stage: the waves that have been beaten; -1 until its first has come.
    int stage4WavesIndex = -1;
    int rescued = 0;
};
