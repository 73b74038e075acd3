#pragma once

#include "engine/sound/Sound.h"
#include "game/actors/ZelvorActor.h"

class ActorVisualStatus;
class VRInteractor;

/// An actor that stands where it was built. It can be pointed at, repaired, recycled and revived.
class ZelvorStructure : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorStructure>& it);

    /// A `CommandCenter` is a base. Aliens prefer most other targets to a `Wall`.
    enum class StructureType { CommandCenter, Turret, Wall, MineralExtractor, Spawner, Armory };

    // ---- Set by the template

    StructureType structureType = StructureType::CommandCenter;
    /// In minerals; recycling brings a share of it.
    float structureValue = 0;
    /// Its panel shows its kills.
    bool hasExperience = false;
    Sound reviveSound;
    /// The template that is shown where a hit lands.
    Ref<SceneObject> hitEffect;
    /// What attackers aim at, seen from its foot.
    Vector3 targetPoint;

    // ---- On this peer

    /// It works.
    bool structureActive = false;
    bool selected = false;
    /// True at first, since whoever has just built it is pointing at it.
    bool isHover = true;
    /// The map has shown it.
    bool detected = false;
    Event<> StructureActiveEvent, StructureInActiveEvent, StructureRevived;

    virtual void ActivateStructure();
    virtual void DeactivateStructure();

    /// The hand may be none.
    void Hover(Ref<VRInteractor> interactor);
    void HoverOff();
    void Select();
    void UnSelect();

    /// Only where it is on another team than this player.
    void SetEnemySkinPvP();
    void SetEnemySkin();

    Vector3 GetPreferredTargetPoint() override;
    float CalculateRecycleValue() const;
    /// Of all its damage, but no more than this player can pay.
    float CalculateRepairCost() const;

    // ---- For all peers

    /// Sets its health; it does not add.
    void AddHPBase(float health, bool showEffect = true);
    /// Alive again, with the health that it has. Only its owner may.
    void ReviveStructure();
    /// Takes it away. Only its owner's call counts, and the caller pays the refund.
    void Recycle(bool showEffect = true);

protected:
    void OnCreated() override;
    void TellNewcomer(int player) override;
    std::string AttackVoice() override;

    /// May be none.
    Ref<ActorVisualStatus> Visuals() const;

private:
    void ShowHitEffect();
    void ShowMaterializing();

    void AddHP(float health);
    void Revive();
    void SetStructureActive(bool active);
};
