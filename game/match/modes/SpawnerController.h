#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class AlienSpawner;

/// The nests of one stage of Protect. With the stage's first wave one more of them wakes than there are
/// players, and the stage ends with the last of those.
class SpawnerController : public Component {
public:
    static void Describe(ClassOf<SpawnerController>& it);

    // Set by the scene or the map.
    std::vector<Ref<AlienSpawner>> spawners;
    int stage = 0;

    /// How many were to wake; 0 before the first wave.
    int initialSpawners = 0;
    /// They will wake with it.
    bool AreAwaited() const;
    /// To this player.
    Ref<AlienSpawner> NearestAwake() const;
    /// On every peer, when one of the present stage has fallen, and when a larva has founded one in its
    /// place: players would think that it had come back.
    static void TellOfFallenNest();
    static void TellOfNewNest();

    // None outside of Protect, and for a stage without nests.
    static Ref<SpawnerController> OfStage(int stage);
    static Ref<SpawnerController> OfPresentStage();
    /// Its death brings the end of the present stage nearer.
    static bool Counts(const AlienSpawner& nest);

private:
    void OnFirstFrame() override;

    bool IsPresentStage() const;
    /// Who has joined later, or is the new master, may never have seen the first wave, but sees the nests.
    bool HaveWoken() const;
    int CountAwake() const;
    void OnWaveStarted();
    void ActivateSpawners();
    void ShowAlert();
    void ShowNestsLeft();
    void LetRest();
};
