#pragma once

#include "engine/maths/Colour.h"
#include "game/command_ui/hud/HudFeed.h"

class Bar;
class HitArc;
class HudRim;
class ZelvorCharacter;
class ZelvorPlayerController;

/// The display before the player's eyes, reached as the rig's `HUD`: over the window on a flat screen, two
/// metres ahead in a headset. It shows hurt and death; banners and news it has from `HudBanners` and
/// `HudFeed`, and its numbers keep themselves up to date. Everything may be called while it is hidden.
class PlayerHUDController : public HudFeed {
public:
    static void Describe(ClassOf<PlayerHUDController>& it);

    /// This player's; none while there is no rig.
    static Ref<PlayerHUDController> Current();

    /// Whom it serves; the scene's rig unless another is set.
    Ref<ZelvorPlayerController> playerController;

    // ---- Set by the template

    bool isSpectatorHud = false;
    /// Health, minerals, wave and timer.
    Ref<SceneObject> permanentHud;
    /// Beside them, in god mode.
    Ref<SceneObject> debugHud;
    Ref<SceneObject> micImage;

    Ref<SceneObject> LowHealthIndicator;
    /// The rim of the view, in one of the two colours.
    Ref<HudRim> HitPanel;
    Colour hitColour, deadColour;
    Ref<HitArc> HitDirection;
    Ref<SceneObject> damageText;
    Ref<SceneObject> FreezePanel;
    Ref<SceneObject> DiePanel;
    Ref<Text> killerText, respawnText, respawnSeconds;
    Ref<Bar> progressBar;
    /// The standings that the fallen see where players fight each other.
    Ref<SceneObject> HUDScoreboardPanel;

    // ---- Hurt and death

    /// For a moment, with an arc toward whoever hit the character last. The argument is not used.
    void ShowDamage(Vector3 damageSource = {});
    void ShowPlayerFrozen();
    /// With the killer, the time until the respawn, and how many are left. To be called before this death is
    /// counted.
    void ShowPlayerDied();
    /// Only the dark rim and the muffled sound; both stay until the HUD is reset.
    void ShowPlayerDiedWithOutRespawns();
    void ShowScore();
    void HideScore();
    /// Resets the HUD, and says so.
    void ShowRespawned();

    /// Ends all of that. Banners, news and numbers stay.
    void ResetHUD();
    void ResetPlayerDied() { ResetHUD(); }
    /// The same after five seconds.
    void ResetPlayerDiedDelayed();

    /// What is above so many hertz is taken out of music and effects.
    static void ConfigureLowPass(float lowpassValue);
    void ShowMic(bool show);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    Ref<ZelvorCharacter> Character() const;
    void ShowLowHealth() const;
    void ShowNumbers() const;
    void PointAtAttacker() const;
    /// Nothing turns the head of who wears a headset, so an arc tells the fallen where to look.
    bool IsKillerOutOfView() const;
    void ShowKillerOf(const ZelvorCharacter& character) const;
    void ShowRespawnTime() const;
    void EndHit();
    void EndFreeze();
    void EndDeath();

    bool isMuffled = false;
    float secondsSinceHit = 0;
    /// In seconds: all of the wait, and what is left of it.
    float respawnTime = 0, respawnCounter = 0;
};
