#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Text;

/// Marks a place with a sign that is read from afar and tells how far it is. Those that players build are
/// seen by their side only; those of Survival also show where to gather, and who is there.
class Beacon : public Component {
public:
    static void Describe(ClassOf<Beacon>& it);

    /// In metres.
    static constexpr float GatheringRadius = 15;

    // ---- Set by the template

    /// Shown while the match runs.
    Ref<SceneObject> uiRoot;
    /// Takes the colour of who has built it.
    Ref<Text> distanceText;
    /// The ring at the gathering radius; may be none.
    Ref<SceneObject> survivalRadius;
    /// One for each player.
    std::vector<Ref<Text>> slots;

    /// While players are awaited within the ring, it shows to who is near.
    void SetAwaitsPlayers(bool doesSo) { showSurvivalRadius = doesSo; }
    /// One for each player, of which so many are lit.
    void ShowSlots(int players, int present);

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    bool IsOfRivals() const;
    void LayRingOnGround() const;

    bool showSurvivalRadius = false;
    // As they are shown.
    int slotsShown = -1, slotsLit = -1;
};
