#pragma once

#include <string>
#include <vector>

#include "game/actors/ZelvorActor.h"
#include "game/actors/rewards/Loot.h"

class Text;
class ZelvorCharacter;

/// A crate that sinks on a parachute, lies for a while, and leaves a reward when it is shot open.
class DropshipParachute : public ZelvorActor {
public:
    static void Describe(ClassOf<DropshipParachute>& it);

    // ---- Set by the template or the map

    /// Unfolds and collapses by its scale.
    Ref<SceneObject> parachute;
    /// Templates: what it leaves, and what is seen as it lands and as it bursts.
    Ref<SceneObject> reward, landingEffect, openingEffect;
    /// Metres a second, ahead, as it leaves the ship.
    float force = 10;
    /// Seconds until its parachute opens.
    float freeFall = 1.3f;
    Loot::Odds odds;
    /// In the words of `Loot::FromText`; empty for a draw.
    std::string predefinedRewards;
    bool landed = false;
    /// Seconds on the ground; 0 is for ever.
    float despawnTimer = 25;
    /// Says how many of them are left.
    Ref<Text> timeText;

    /// A draw always holds health for who is so badly hurt, who could else heal by dying only.
    static constexpr float HurtShare = 0.5f;
    /// It heals such an opener.
    bool Heals() const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void TellNewcomer(int player) override;
    bool AcceptsHitFrom(Ref<ZelvorActor> attacker) override;

    /// For one that no ship has brought.
    void StandWherePlaced(bool hangs);
    void Fall();
    void Land();
    void ShowTimeLeft() const;
    void SpawnReward();
    Loot LootFor(Ref<ZelvorCharacter> opener) const;
    void NetworkCrateAt(Vector3 place, float seconds, bool hasLanded);

    /// Seconds in the air, or on the ground.
    float age = 0;
    Ref<ZelvorActor> lastAttacker;
};
