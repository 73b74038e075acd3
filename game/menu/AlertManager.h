#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// What the player has unlocked and not looked at yet. The lists outlast the game; the menu and every level
/// have one.
class AlertManager : public Component {
public:
    static void Describe(ClassOf<AlertManager>& it);

    static inline Instance<AlertManager> instance;

    // By id.
    std::vector<int> newStructuresUnlocked, newResearchUnlocked, newAvatarsAvailable;
    /// Holds a 0 while the player can afford a new weapon.
    std::vector<int> newWeaponsAvailable;
    /// Badges count again.
    Event<> AlertsUpdated;

    /// Notes the structures and avatars that the experience between these has unlocked.
    void NewRankReached(int prevExp, int newExp);
    void NewResearchUnlocked(int id);
    /// The player may also have spent the minerals.
    void CheckPossibleNewWeapons();

    enum class AlertType { Weapons, Avatars, Experience, Research };
    /// The ids that wait to be seen, the oldest first.
    std::vector<int>& Pending(AlertType type);
    /// The player has seen them all.
    void NoteSeen(AlertType type);
    /// The same, and weapons aren't mentioned again for a week, unless the player can afford a dearer one.
    void Dismiss(AlertType type);

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void Save() const;
};
