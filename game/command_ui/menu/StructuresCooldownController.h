#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "game/foundation/tables/StructuresConfiguration.h"

class Bar;

/// A card of the build page. Its foot says what it takes: a price, some seconds, or experience.
class StructuresCooldownController : public Component {
public:
    static void Describe(ClassOf<StructuresCooldownController>& it);

    /// Runs round during the cooldown.
    Ref<Bar> radialBar;
    /// Shown while the foot names experience.
    Ref<SceneObject> lock;

    StructureData thisStructure;

    void Show(const StructureData& structure);
    /// Locks it for a player of too little experience, and disables it if the map lists others only.
    void ConfigureState(const std::vector<std::string>& allowedMapUnits);

    /// It also runs while the menu is closed.
    void StartCooldown();
    bool canInstantiate() const { return SecondsLeft() <= 0; }

    /// Maps may list what can be built on them.
    static bool IsAllowedByMap(const std::string& structure);
    static float MissingMinerals(const StructureData& structure);
    static bool LacksSupply(const StructureData& structure);
    /// Says aloud what is missing, if anything is.
    static bool CanAfford(const StructureData& structure);
    bool IsSecondArmory() const;
    /// Why it can't be built, in the player's language; empty when it can.
    std::string Obstacle() const;

private:
    enum class State { Enabled, Disabled, Locked };

    void OnFrame() override { Refresh(); }

    float SecondsLeft() const;
    std::string Foot() const;
    void Refresh();

    State state = State::Enabled;
    /// In game time.
    double readyAt = 0;
    std::optional<bool> isDimmed;
};
