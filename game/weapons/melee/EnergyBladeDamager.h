#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "game/weapons/melee/Edge.h"

class EnergyBlade;

/// The edge of one form of an energy blade, from its object along the forward axis. It sparks on every peer,
/// and hurts on its holder's.
class EnergyBladeDamager : public Component {
public:
    static void Describe(ClassOf<EnergyBladeDamager>& it);

    Ref<EnergyBlade> bladeController;
    float length = 0.7f, radius = 0.05f;

    /// Whether a blade that has the research stands in this step of a shot; it sparks then.
    static bool Deflects(Vector3 from, Vector3 to);

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

    void Hurt(const Edge::Cut& cut);
    void Clash();
    Vector3 Tip() const { return transform.PointToWorld({0, 0, length}); }
    /// Where it comes within so many metres of a line.
    std::optional<Vector3> Meets(Vector3 from, Vector3 to, float within) const;

    static inline PerGame<std::vector<Ref<EnergyBladeDamager>>> lit;
    Edge edge;
    bool isClashing = false;
};
