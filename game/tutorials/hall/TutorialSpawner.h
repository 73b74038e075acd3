#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/match/waves/Wave.h"

class Selector;
class Switch;
class Text;

/// The panel of the range, on which a player composes a wave and lets it come. They go for the player. What
/// has come stays until it has fallen, or until the player ends the fight, falls or goes back to the lessons.
/// During a fight no shot presses anything: the panel is away, and only the button of its post is left.
class TutorialSpawner : public Component {
public:
    static void Describe(ClassOf<TutorialSpawner>& it);

    // ---- Set by the template

    /// Their titles are numbers.
    Ref<Selector> enemyNumSelector, timeBetweenEnemiesSelector;
    /// What comes until the player chooses.
    Ref<Switch> bugSwitch;
    /// One takes the place of the other: what is pressed between fights, and a sign that can't be.
    Ref<SceneObject> choice, fight;
    /// On that sign: those that have not fallen yet.
    Ref<Text> remainingEnemies;
    /// With which pointers press the button of the post from afar, between fights.
    Ref<SceneObject> touch;

    // ---- What its controls do. Kinds are names of templates; one that is added twice comes twice as often.

    void AddRegularEnemyToWave(const std::string& name);
    void RemoveRegularEnemyFromWave(const std::string& name);
    void AddBossToWave(const std::string& name);
    void RemoveBossFromWave(const std::string& name);

    /// Between fights. While no kind is chosen, it chooses the first one.
    void CreateWave();
    /// Takes away what has come, and the rest of the wave stays away.
    void Clear();
    /// For the button of the post.
    void BeginOrEnd();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// Chooses the first kind when there is none.
    void SetDefaultValues();
    Routine Spawn(Wave wave, int bosses, int enemies);
    void SpawnEnemy(const std::string& enemyTag);
    /// What is on its way, and what has come.
    int CountLeft() const;

    Wave thisWave;
    int remainingEnemiesNum = 0;
    /// When the panel may come back.
    double calmFrom = 0;
};
