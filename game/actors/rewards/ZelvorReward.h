#pragma once

#include "game/actors/ZelvorActor.h"
#include "game/actors/rewards/Loot.h"

class Model;
class UI_CombatText;
class ZelvorPlayerController;

/// Floats above the ground, and pays the player who shoots it or walks into it. The master creates it, with
/// a `Loot` as its data or without any, and names the one opener.
class ZelvorReward : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorReward>& it);

    enum class RewardType { Minerals, Health, Weapon, PowerUp, Unit, AlienArtifact };
    using PowerUpType = Loot::PowerUp;

    // ---- Set by the template, and by its loot

    RewardType rewardType = RewardType::Minerals;
    PowerUpType powerUpType = PowerUpType::Invisibility;
    /// Minerals or health.
    int rewardValue = 100;
    /// Until it goes unopened; 0 is never.
    int autoDestroySeconds = 5;

    /// All that is seen of it; it turns. The looks below it may be none.
    Ref<SceneObject> lootRoot;
    Ref<SceneObject> mineral, health, invisibility, increasedDamage;
    /// Takes the model of the weapon.
    Ref<Model> weaponsRoot;
    /// Templates.
    Ref<SceneObject> combatText, deathEffect;

    void ActorDeath() override;

protected:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFirstFrame() override;
    void OnFrame() override;
    bool AcceptsHitFrom(Ref<ZelvorActor> attacker) override;

    /// On every peer.
    virtual void OnOpened() {}
    /// On the opener's peer.
    virtual void Grant(ZelvorCharacter& opener);
    UI_CombatText& RaiseText() const;

private:
    void ShowKind() const;
    void DropUnit(ZelvorCharacter& receiver) const;
    void GiveWeapon(ZelvorPlayerController& rig) const;
    void Sink();
    void OpenByTouch();
    void AutoDestroy();
    void NetworkOpened(int openerId);

    /// The template of its weapon or unit.
    std::string prize;
    bool isOpened = false;
    bool isSinking = false;
    Ref<ZelvorActor> lastAttacker;
};
