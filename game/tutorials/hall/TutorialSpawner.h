#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/match/waves/Wave.h"

class Selector;
class Switch;
class Text;

/// The panel of the range, on which a player composes a wave and lets it come. They go for the player. What
/// has come stays until it has fallen, or until the player falls or goes back to the lessons.
class TutorialSpawner : public Component {
public:
    static void Describe(ClassOf<TutorialSpawner>& it);

    // ---- Set by the template

    /// Their titles are numbers.
    Ref<Selector> enemyNumSelector, timeBetweenEnemiesSelector;
    /// One takes the place of the other.
    Ref<SceneObject> spawnBtn, cancelBtn;
    /// What comes until the player chooses.
    Ref<Switch> bugSwitch;
    Ref<Text> remainingEnemies;

    // ---- What its controls do. Kinds are names of templates; one that is added twice comes twice as often.

    void AddRegularEnemyToWave(const std::string& name);
    void RemoveRegularEnemyFromWave(const std::string& name);
    void AddBossToWave(const std::string& name);
    void RemoveBossFromWave(const std::string& name);
    /// At least one kind is chosen.
    void SetDefaultValues();

    /// Beside any that is still on its way. Nothing happens while no kind is chosen.
    void CreateWave();
    /// Of all waves, what has not come yet stays away.
    void CancelSpawn();
    /// Also takes away what has come.
    void Clear();

private:
    void OnFirstFrame() override;

    Routine Spawn(int bosses, int enemies);
    void SpawnEnemy(const std::string& enemyTag);
    void CountDown(int change);

    Wave thisWave;
    int remainingEnemiesNum = 0;
};
