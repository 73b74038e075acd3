#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

/// On the hub of a level: who of a room has been matched. When one of these two leaves, the other wins, and
/// whoever is the master by then ends the match for all. Others who come along change nothing.
class DuelRoom : public Component {
public:
    static void Describe(ClassOf<DuelRoom>& it);

private:
    void OnCreated() override;

    void NoteOpponent();
    void SetDuel(int creator, int opponent);
    void EndIfOneHasLeft();

    /// Their numbers in the room.
    std::optional<std::pair<int, int>> duel;
};
