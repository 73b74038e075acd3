#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Drawn;
class Text;

/// A player of the two-team games. Its object has a network view. Kept for the older flag game.
class ZelvorPlayer : public Component {
public:
    static void Describe(ClassOf<ZelvorPlayer>& it);

    enum class Team { A, B };

    // ---- Set by the template

    float MaxHealth = 100;
    /// That of its owner counts, if that one has a team.
    Team playerTeam = Team::A;
    /// Its owner sees neither.
    Ref<SceneObject> IKModel;
    std::vector<Ref<Drawn>> simpleAvatarParts;
    Ref<Text> gameStatusText;

    // ---- On every peer

    float Health = 100;
    int deaths = 0;

    // ---- For all peers

    /// Every text but "A" is team B. It counts if that player owns this one.
    void ChangePlayerTeamBase(const std::string& team, int player);
    /// Its owner reads it for three seconds; a text with "Paused" stays.
    void SetGameSatusTextBase(const std::string& text);
    /// The same for each of them in the scene.
    static void TellAll(const std::string& text);

private:
    void OnFirstFrame() override;

    void ChangePlayerTeam(const std::string& team, int player);
    void SetGameStatusText(const std::string& text);
    void ClearStatus();
};
