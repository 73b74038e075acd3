#pragma once

#include "game/actors/ZelvorStructure.h"

class Particles;

/// A shield that mends itself, and comes back some time after it has been broken. Its owner decides both; the
/// others count along, in case it becomes theirs.
class PermanentShield : public ZelvorStructure {
public:
    static void Describe(ClassOf<PermanentShield>& it);

    // Set by the template. Easier matches weaken all three.
    /// Health that it regains every `regenTimer` seconds.
    int regenValue = 10;
    float regenTimer = 1;
    float reviveTimer = 15;
    /// Shown from a hit until a second after the last one.
    Ref<SceneObject> shieldFxGo;
    Ref<Particles> reviveEffect;
    /// It ends with this one; may be none.
    Ref<ZelvorStructure> generator;
    /// It comes back only while a nest lives under it.
    bool spawnerShield = false;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void FitDifficulty();
    void Regenerate();
    void ComeBack();
    bool CoversNest() const;
    void RevivedStructure();
    void ShowFX();
    void StopShield();
    void DestroyShield();

    float regenCounter = 0, reviveCounter = 0;
};
